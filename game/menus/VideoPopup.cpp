/*
 * Asks a service for a video's address, plays what it names and starts over after a failure.
 * Init() starts the routine Play(), which goes through address, preparation and playback, and
 * stays with the video to notice a later failure. OnFrame() does the rest: it turns presses of the
 * slider into pause and play, carries the position to the slider, and fades picture and controls
 * towards what the player's state and areControlsWanted ask for.
 */
#include "game/menus/VideoPopup.h"

#include "engine/core/Application.h"
#include "engine/data/Json.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/net/WebRequest.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/ZNRequestHandler.h"
#include "game/backend/api/Services.h"
#include "game/services/Audio.h"

#include <algorithm>
#include <utility>

using namespace Engine;
using ZarvoNet::API::Qrux::GetVideoInfo;
using ZarvoNet::ZNRequestHandler::GetUrlFromServletPath;

ENGINE_TYPE(VideoPopup)

namespace {

constexpr double firstPause = 2, longestPause = 60;  // seconds until it asks again
constexpr double controlsTime = 3;                   // seconds that they stay after a touch

// Whoever listens on the way could put another file in the place of a video.
bool IsSafe(const std::string& address) {
    const std::string origin = OriginOf(address);
    // Accepts https from anywhere, and otherwise only the origin of the game's own server. An
    // address without an origin is refused, even if the server's were empty as well.
    return origin.starts_with("https://") ||
           (!origin.empty() && origin == OriginOf(Service<ZarvoNet::GlobalSettings>().serverUrl));
}

}  // namespace

void VideoPopup::Init(std::string id, std::string title) {
    videoId = std::move(id);
    titleLabel->text = std::move(title);
    view->texture = videoPlayer->texture;
    // Starts clear; OnFrame() fades the picture in once the player is prepared.
    view->colour.a = 0;
    StartRoutine(Play());
}

Routine VideoPopup::Play() {
    // The pauses run 2, 4, 8, 16, 32, 60, 60. A video that played for a while before it failed
    // does not set them back.
    for (double pause = firstPause;; pause = std::min(pause * 2, longestPause)) {
        const Promise<std::string> address = FindAddress();
        // Waits for the outcome without taking the value, so that a rejection can be read as a
        // message below and does not end the routine.
        co_await Until([&] { return !address.isPending(); });
        std::string failure;
        if (address.isRejected()) {
            failure = address.failure().message;
        } else if (address.value().empty()) {
            // A missing video is final: the routine ends here, while failures lead to another try.
            wheel->SetActive(false);
            note->SetTerm("Menus/Video/Missing");
            co_return;
        } else {
            videoPlayer->Prepare(address.value());
            co_await Until([this] { return videoPlayer->isPrepared() || !videoPlayer->failure().empty(); });
            if (videoPlayer->isPrepared()) StartVideo();
            // Also lasts through good playback, so a failure in the middle of the video brings a
            // new try from the address onwards.
            co_await Until([this] { return !videoPlayer->failure().empty(); });
            failure = videoPlayer->failure();
        }
        Log::Error("The video " + videoId + " cannot be played: " + failure);
        wheel->SetActive(true);
        note->object().SetActive(true);
        note->SetTerm("Menus/Video/Failed");
        co_await UnscaledSeconds(pause);
    }
}

// Empty when there is no such video.
Promise<std::string> VideoPopup::FindAddress() {
    // The service's address is the target of the request; the video's page, with the id at its
    // end, travels as a parameter.
    const WebRequest request{.url = GetUrlFromServletPath(infoAddress),
                             .query = {{"url", GetUrlFromServletPath(watchPage) + videoId},
                                       {"format", "best"},
                                       {"flatten", "true"}},
                             .timeout = 30,
                             .mostBytes = 1 << 20};
    const Promise<WebAnswer> sent = request.Send(*this);
    const WebAnswer answer = co_await sent;
    // What is thrown here rejects the promise, and Play() takes it as a reason to try again. An
    // empty list gives an empty address instead, which ends the tries.
    if (answer.status != 200) throw std::runtime_error("Status " + std::to_string(answer.status));
    const auto info = Json::Read<GetVideoInfo::Response>(answer.body);
    if (info.videos.empty()) co_return "";
    if (!IsSafe(info.videos.front().url)) throw std::runtime_error("Its address is not safe");
    co_return info.videos.front().url;
}

void VideoPopup::StartVideo() {
    wheel->SetActive(false);
    note->object().SetActive(false);
    slider->most = static_cast<float>(videoPlayer->frameCount());
    // Without a known number of frames there is nothing to seek in, so the slider stays locked.
    slider->isInteractable = slider->most > 0;
    videoPlayer->Play();
    areControlsWanted = false;
    Service<Audio>().MusicFadeToVolume(0, 0.5f);
}

void VideoPopup::OnHide() {
    // The music comes back even if no video ever started, but is left alone while the application
    // quits.
    if (!Application::Current().isQuitting()) Service<Audio>().MusicFadeToVolume(1, 0.5f);
}

void VideoPopup::OnFrame() {
    // The flag still holds the state of the last frame, so a difference is a fresh press or
    // release. Each handler flips it and therefore runs once per change.
    if (slider->isPressed() != isDraggingSlider) isDraggingSlider ? OnSliderUp() : OnSliderDown();
    if (!isDraggingSlider) {
        // Marks the move as the popup's own, so that OnSliderChanged() does not send the video to
        // a frame it has just reported.
        isFollowingVideo = true;
        slider->SetValue(static_cast<float>(videoPlayer->frame()));
        isFollowingVideo = false;
    }
    const auto seconds = static_cast<float>(Application::Current().clock.unscaledFrameTime);
    float& alpha = controlsGroup->alpha;
    // A frame of 0.03 seconds with a fade of 0.6 moves the opacity by 0.05.
    alpha = MoveTowards(alpha, areControlsWanted ? 1 : 0, seconds / controlFade);
    // The controls take touches until they are wholly clear, also while they fade.
    controlsGroup->isInteractable = controlsGroup->blocksTouches = alpha > 0;
    const bool isSeen = videoPlayer->isPrepared() && videoPlayer->failure().empty();
    view->colour.a = MoveTowards(view->colour.a, isSeen ? 1 : 0, seconds / viewFade);
    videoPlayer->volume = Service<Audio>().isMuted() ? 0 : 1;
}

// --- The controls

void VideoPopup::OnTapView() {
    areControlsWanted = true;
    // The earlier countdown has to end, or it would hide the controls three seconds after the
    // first touch and not after the latest.
    hiding.Stop();
    hiding = StartRoutine(HideControlsSoon());
}

Routine VideoPopup::HideControlsSoon() {
    co_await UnscaledSeconds(controlsTime);
    areControlsWanted = false;
}

void VideoPopup::OnSliderDown() {
    isDraggingSlider = true;
    areControlsWanted = true;
    // No countdown runs during a drag, so the controls stay however long it lasts; the release
    // starts a new one.
    hiding.Stop();
    videoPlayer->Pause();
}

void VideoPopup::OnSliderUp() {
    isDraggingSlider = false;
    hiding = StartRoutine(HideControlsSoon());
    videoPlayer->Play();
}

void VideoPopup::OnSliderChanged(float frame) {
    if (!isFollowingVideo) videoPlayer->SetFrame(static_cast<int>(frame));
}
