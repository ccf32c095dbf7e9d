#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/video/VideoPlayer.h"
#include "game/menus/Popup.h"

#include <string>

/// Plays a video that an information service knows by its page on the web. Its title and the line with the
/// position fade away; a touch brings them back. What cannot be played is asked for again and again, with
/// growing pauses.
class VideoPopup : public Popup<VideoPopup> {
public:
    Engine::Ref<Engine::Picture> view;
    Engine::Ref<Engine::VideoPlayer> videoPlayer;
    Engine::Ref<Engine::CanvasGroup> controlsGroup;
    Engine::Ref<Engine::Slider> slider;  ///< the position, in pictures of the video
    Engine::Ref<Engine::Text> titleLabel;
    Engine::Ref<Engine::SceneObject> wheel;     ///< turns until there is something to see
    Engine::Ref<Engine::LocalisedText> note;    ///< why there is nothing to see
    float controlFade = 0.6f, viewFade = 0.6f;  ///< seconds from clear to opaque
    /// Where the information service and the pages of the videos are: whole addresses, or paths on the game's
    /// server. The id of a video follows the latter.
    std::string infoAddress, watchPage;

    void Init(std::string id, std::string title);

    void OnTapView();
    void OnSliderChanged(float frame);

    void OnFrame() override;
    void OnHide() override;

    ENGINE_DESCRIBE(VideoPopup, (Popup), view, videoPlayer, controlsGroup, slider, titleLabel, wheel, note,
                    controlFade, viewFade, infoAddress, watchPage, OnTapView, OnSliderChanged)

private:
    Engine::Routine Play();
    Engine::Routine HideControlsSoon();
    Engine::Promise<std::string> FindAddress();
    void StartVideo();
    void OnSliderDown();
    void OnSliderUp();

    std::string videoId;
    bool isDraggingSlider = false;
    bool isFollowingVideo = false;  ///< the slider moves by itself
    bool areControlsWanted = true;
    Engine::RunningRoutine hiding;
};
