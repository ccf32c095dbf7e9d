#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelManager.h"
#include "game/menus/Popup.h"

#include <functional>
#include <vector>

class ProfilePicture;

/// All about one published track, and what can be done with it.
class TrackInfoPopup : public Popup<TrackInfoPopup> {
public:
    Engine::Ref<Engine::Picture> world;
    Engine::Ref<Engine::Text> trackId, trackName, lapCount, yourAttempts, globalAttempts;
    Engine::Ref<Engine::LocalisedText> lapLabel;
    std::vector<Engine::Ref<Engine::Text>> times;  ///< of the runs to beat, the fastest first
    Engine::Ref<ProfilePicture> builderPicture;
    Engine::Ref<Engine::Text> builderName, builderRating;

    Engine::Ref<Engine::Control> favoriteButton;
    Engine::Ref<Engine::Picture> favoriteIcon;  ///< full or empty
    Engine::Ref<Engine::SceneObject> favoriteSpinner;
    Engine::Ref<Engine::SceneObject> deleteButtonRoot;  ///< for who may delete the track
    Engine::Ref<Engine::SceneObject> moderatorTools;

    /// The function hears when the track was deleted.
    void Init(LevelManager::Meta level, std::function<void()> whenDeleted);

    void OnClickRace();
    void OnClickClone();
    void OnClickToggleFavorite();
    void OnClickDelete();
    /// Boards and builders' profiles are not open to players.
    void OnClickSwitchedOff();
    void OnClickFeatureTrack();
    void OnClickLevelPack();

    ENGINE_DESCRIBE(TrackInfoPopup, (Popup), world, trackId, trackName, lapCount, lapLabel, yourAttempts,
                    globalAttempts, times, builderPicture, builderName, builderRating, favoriteButton,
                    favoriteIcon, favoriteSpinner, deleteButtonRoot, moderatorTools, OnClickRace,
                    OnClickClone, OnClickToggleFavorite, OnClickDelete, OnClickSwitchedOff,
                    OnClickFeatureTrack, OnClickLevelPack)

private:
    void ShowTimes(const LevelData& level) const;
    void ShowFavorite(bool isAsking) const;
    /// It outlives the popup, which closes before the server has answered.
    static Engine::Promise<> Delete(Engine::Component& listener, LevelManager::Meta level,
                                    std::function<void()> whenDeleted);

    LevelManager::Meta meta;
    std::function<void()> onDeletedTrack;
};
