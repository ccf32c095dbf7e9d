/*
 * Shows a duel: the names, the opponent's picture, both best times and the time left for the
 * challenge. Both setters of best times end in UpdateTimes, which finds who is ahead, rewrites
 * both labels and slides the rows to match.
 */
#include "game/race/HUDVersus.h"

#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"
#include "game/backend/GlobalSettings.h"
#include "game/foundation/RaceTimeUtil.h"

#include <algorithm>

using namespace Engine;
using namespace Utils::RaceTimeUtil;

ENGINE_TYPE(HUDVersus)

void HUDVersus::OnShow() {
    yourName->text = Service<ZarvoNet::GlobalSettings>().playerUsername();
}

void HUDVersus::SetOpponent(const std::string& name, std::shared_ptr<Texture> picture) {
    opponentName->text = introducedName->text = name;
    // Asked before the move below, which leaves the pointer null.
    introducedPicture->SetEnabled(picture != nullptr);
    introducedPicture->texture = std::move(picture);
}

void HUDVersus::ShowOpponent(bool isShown) {
    constexpr Vector2 away{0, 40};
    constexpr double seconds = 0.26;
    StopAnimations(introduction->object());
    Animate(*this)
        .Unscaled()
        .Change(*introduction, &Rectangle::shift, isShown ? Vector2(0) : away, seconds, Ease::CubicOut)
        .With()
        .Change(*introduction->object().Find<CanvasGroup>(), &CanvasGroup::alpha, isShown, seconds);
}

void HUDVersus::SetChallengeTime(std::optional<float> secondsLeft) {
    // The parent is switched, so whatever surrounds the clock disappears with it.
    challengeTime->object().parent()->SetActive(secondsLeft.has_value());
    if (secondsLeft) FormatShortTimeFast(*secondsLeft, challengeTime->text);
}

void HUDVersus::SetYourBestTime(std::optional<double> time) {
    // After 30.5, a time of 31.2 changes nothing and 29.9 replaces it. None clears the stored
    // time, so the next one counts whatever it is.
    yourBestTime = time && yourBestTime ? std::min(*time, *yourBestTime) : time;
    UpdateTimes();
}

void HUDVersus::SetOpponentBestTime(std::optional<double> time) {
    opponentBestTime = time;
    UpdateTimes();
}

// The faster one's time, and how much slower the other one is.
void HUDVersus::UpdateTimes() {
    // Any time beats a missing one, and a tie leaves the opponent ahead.
    const bool areYouAhead = yourBestTime && (!opponentBestTime || *yourBestTime < *opponentBestTime);
    const auto write = [](Text& label, std::optional<double> time, std::optional<double> faster) {
        label.text = time && faster ? FormatTimeDiff(time, faster) : FormatTime(time, "", defaultTimeFormat);
    };
    // With 30.5 for you and 31.0 for him, yours is written in full and his as the difference to
    // 30.5.
    write(*yourTime, yourBestTime, areYouAhead ? std::nullopt : opponentBestTime);
    write(*opponentTime, opponentBestTime, areYouAhead ? yourBestTime : std::nullopt);
    yourTime->colour = areYouAhead ? aheadColour : behindColour;
    if (!yourBestTime && !opponentBestTime) return;
    const float way = yourRow->position().y - opponentRow->position().y;
    // With your row at 0 and his at -60, the way is 60: yours shifts by -60 and his by 60, so they
    // trade places. When you are ahead both return to shift 0.
    MoveRow(*yourRow, areYouAhead ? 0 : -way);
    MoveRow(*opponentRow, areYouAhead ? 0 : way);
}

void HUDVersus::MoveRow(Rectangle& row, float shift) {
    StopAnimations(row.object());
    Animate(*this).Change(row, &Rectangle::shift, Vector2(0, shift), 1, Ease::ExponentialInOut);
}

void HUDVersus::AnimateNewLeader() {
    Animate(*this).ShakeScale(opponentTime->object(), 0.1f, 0.4);
}
