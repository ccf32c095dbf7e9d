/*
 * Runs the overlay of a race: Show binds it to a mode, and OnFrame then reads that mode to update
 * places, opponent arrows and hints. Controls follow the input device in use and are laid out anew
 * when it changes. The hints share state, as the start hint, the first steps and the driving help
 * give way to one another. Show has to come before whatever calls ShowControls, which uses the
 * shown mode without a check.
 */
#include "game/race/HUDGame.h"

#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "engine/input/Devices.h"
#include "engine/motion/Animation.h"
#include "engine/motion/Animator.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Ring.h"
#include "game/backend/records/Settings.h"
#include "game/levels/Level.h"
#include "game/race/FpsCounter.h"
#include "game/race/GameMode.h"
#include "game/race/HUD.h"
#include "game/race/HUDDebugInfo.h"
#include "game/race/HUDGameOpponentArrows.h"
#include "game/race/HUDVersus.h"
#include "game/race/RaceButtonHandler.h"
#include "game/race/RaceCamera.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(HUDGame)

namespace {

using PauseExitAction = GameMode::PauseExitAction;

const char* TermOfHelp(PauseExitAction action) {
    switch (action) {
        case PauseExitAction::None:
            return "HUD/DrivingHelpWithoutPause";
        case PauseExitAction::Pause:
            return "HUD/DrivingHelp";
        case PauseExitAction::Exit:
            return "HUD/DrivingHelpWithExit";
    }
    return "";
}

}  // namespace

// May run before a mode is shown, and then only the buttons learn of the automatic throttle. Room
// is made last, because it measures the restart button after the handler has been given the
// layout.
void HUDGame::ApplySettings(const Settings& settings) {
    raceButtonHandler->Init(settings.controlsCurrentLayout, settings.generalAutoThrottle);
    if (shownMode) shownMode->SetAutoThrottle(settings.generalAutoThrottle);
    MakeRoomForRestart();
}

// Who has the button among place and clock finds those beside it.
void HUDGame::MakeRoomForRestart() {
    constexpr float left = 36, gap = 16, inMiddle = 8;  // units of the overlay
    constexpr float roomBeforeMiddle = 88;
    // Position and size of the button are in its parent's units; the scale brings them to those of
    // the strip.
    const float scale = restartButton->parent()->transform.localScale().x;
    const Rectangle& button = *raceButtonHandler->restart;
    const Vector2 place = button.position() * scale, half = button.size() * scale * 0.5f;
    // Three things must hold: the button is anchored at the top left, its left edge lies before
    // the strip's right end at the normal place, and its top edge lies above the strip's lower
    // edge. The strip's present x is not used, so an earlier shift cannot sway the answer.
    const bool isInTheWay = button.anchorMin == Vector2(0, 1) && place.x - half.x < left + strip->size().x &&
                            place.y + half.y > strip->position().y - strip->size().y;
    // The strip ends up one gap to the right of the button. With the button's centre at 100 and a
    // half width of 60, the shift is 100 + 60 + 16 - 36 = 140, and the strip starts at 176. It is
    // counted from the fixed left margin, so repeated calls do not add up.
    const float shift = isInTheWay ? place.x + half.x + gap - left : 0;
    strip->SetPosition({left + shift, strip->position().y});
    // The plate gives way only by what exceeds its spare room: a shift of 140 moves it to 8 + 52 =
    // 60, and one of up to 88 leaves it at 8.
    versus->challengePlate->SetPosition(
        {inMiddle + std::max(shift - roomBeforeMiddle, 0.0f), versus->challengePlate->position().y});
}

void HUDGame::Show(GameMode& gameMode) {
    // Showing the same mode again, as after the tools, keeps the lesson, the extras and the time
    // waited; only another mode clears them.
    if (shownMode != &gameMode) {
        versus->object().SetActive(false);
        isTeaching = false;
        startHint->SetActive(false);
        timeAtGate = 0;
        extras->RemoveChildren();
    }
    shownMode = gameMode;
    finishHint->SetActive(false);
    AnimateRestartButton(false);
    SetRestartButtonEnabled(gameMode.canRestart());
    const PauseExitAction action = gameMode.pauseExitAction();
    SetPauseButtonEnabled(action != PauseExitAction::None);
    pauseButton->FindChild("Icon")->Find<Picture>()->texture =
        Resources::Load<Texture>(action == PauseExitAction::Exit ? "Icons/close" : "Icons/pause");
    // Needs the new shownMode, and a start hint already put away for another mode, since the
    // driving help depends on both.
    ShowControls();
    drivingHelp->FindInChildren<LocalisedText>(true)->SetTerm(TermOfHelp(action));
    if (const Level* level = gameMode.gameCore.level)
        debugInfo->Show("Level", std::to_string(level->levelData().seed));
}

void HUDGame::ShowTutorialArrows(bool areShown) {
    isTeaching = areShown;
    ShowControls();
}

// Thumbs have buttons of their own, and whoever rides with keys or a controller reads what to press.
void HUDGame::ShowControls() {
    shownDevice = Devices::inUse();
    const bool hasThumbs = shownDevice == Device::TouchScreen;
    raceButtons->SetActive(hasThumbs);
    // The mode holds the handler only while the touch screen is in use, and loses it when the
    // player turns to another device.
    shownMode->raceButtons = hasThumbs ? raceButtonHandler : nullptr;
    raceButtons->ForEach<RaceButton>(
        [&](RaceButton& button) { button.object().FindOrAdd<Ring>().SetEnabled(isTeaching); });
    firstSteps->SetActive(isTeaching && !hasThumbs);
    // Shown only when nothing else explains the controls: no lesson, no touch buttons, no start
    // hint, and a player who has not yet driven a tenth of the way.
    drivingHelp->SetActive(!isTeaching && !hasThumbs && !hasDriven && !startHint->isActiveItself());
}

void HUDGame::SetTransparent(bool isTransparent) {
    object().Find<CanvasGroup>()->alpha = isTransparent ? 0 : 1;
}

void HUDGame::SetProgress(float share) {
    constexpr float shareToLearn = 0.1f;
    HUDStrip::SetProgress(share);
    if (hasDriven || share < shareToLearn) return;
    // Show does not reset this, so the help stays away in later races on the same overlay.
    hasDriven = true;
    drivingHelp->SetActive(false);
}

void HUDGame::SetPauseButtonEnabled(bool isEnabled) {
    pauseButton->SetActive(isEnabled);
}

void HUDGame::SetRestartButtonEnabled(bool isEnabled) {
    restartButton->SetActive(isEnabled);
}

void HUDGame::AnimateRestartButton(bool isAnimated) {
    restartButton->Find<Animator>()->Set("IsAngry", isAnimated);
}

// Without a shown mode the race counts as over: both buttons go and no hint appears. Otherwise the
// restart button stays as it was and is animated beside the hint.
void HUDGame::ShowFinish() {
    const bool isOver = !shownMode || shownMode->isOverAtFinish();
    if (isOver) {
        SetPauseButtonEnabled(false);
        SetRestartButtonEnabled(false);
    }
    finishHint->SetActive(!isOver);
    AnimateRestartButton(!isOver);
}

void HUDGame::ShowMidScreenText(const std::string& text, float seconds, float size) {
    SceneObject& label = midScreenText->object();
    CanvasGroup& group = *label.Find<CanvasGroup>();
    midScreenText->text = text;
    StopAnimations(label);
    // The shares 0.2, 0.5 and 0.3 add up to the whole time. Over 2 seconds the text shrinks into
    // place and fades in for 0.4, stands for 1 and fades out for 0.6.
    Animate(*this)
        .Scale(label, {1.6f * size, size}, 0.2 * seconds, Ease::CubicOut)
        .With()
        .Change(group, &CanvasGroup::alpha, {0, 1}, 0.2 * seconds)
        .Wait(0.5 * seconds)
        .Change(group, &CanvasGroup::alpha, 0, 0.3 * seconds, Ease::QuadIn);
}

void HUDGame::OnClickRestart() {
    if (shownMode) shownMode->gameInput.SetRestart(true);
}

void HUDGame::OnClickPause() {
    if (shownMode) shownMode->gameInput.SetPause(true);
}

void HUDGame::OnClickGameTools() {
    HUD::ShowTools();
}

// --- The race

void HUDGame::OnFrame() {
    // The methods called below use the player and the level without checks of their own, so this
    // guard has to stay ahead of them. HUD::ShowGame also calls in directly, whether or not the
    // race is loaded.
    if (!shownMode || !shownMode->gameCore.isLoaded || !shownMode->currentPlayer()) return;
    if (Devices::inUse() != shownDevice) ShowControls();
    Follow(*shownMode->currentPlayer());
    ShowPlaces();
    HelpWithStart();
    HelpWithGrip();
}

void HUDGame::ShowPlaces() {
    const auto& order = shownMode->ranking();
    // An opponent who is hidden is no opponent.
    const bool hasOpponent = order.size() > 1 && order[0]->isShown() && order[1]->isShown();
    const bool isRacing = shownMode->gameCore.hasRaceStarted;
    // Before the start the place is 1, and without a visible opponent the total is 1 too.
    SetPosition(isRacing ? shownMode->localPlayerPosition() : 1,
                hasOpponent ? static_cast<int>(order.size()) : 1);
    if (hasOpponent && isRacing && !shownMode->currentPlayer()->hasCrossedFinishLine)
        PointAtOpponent();
    else
        opponentArrows->Hide();
}

// At the one behind the leader, or at the leader, when he is out of sight.
void HUDGame::PointAtOpponent() {
    using Side = HUDGameOpponentArrows::ArrowSide;
    const RaceCamera& camera = *shownMode->gameCore.raceCamera;
    const auto& order = shownMode->ranking();
    const Vector3 own = shownMode->currentPlayer()->centerOfMass();
    const bool isLeading = order.front() == shownMode->currentPlayer();
    const Player& other = isLeading ? *order[1] : *order.front();
    Vector3 target = other.centerOfMass();
    // An opponent who is through the finish is pointed at on the line, so the distance shown is
    // what the player still has to ride and not how far the other rolled on.
    if (!isLeading && other.hasCrossedFinishLine)
        target.x = shownMode->gameCore.level->levelData().finishLineWorldPosition();
    // Taken at the player's own depth; without such a point there is no direction to show, and the
    // arrows hide.
    const auto centre = camera.ViewCenterInWorld(own.z);
    if (!centre || camera.IsInsideViewfrustum(target)) return opponentArrows->Hide();
    // The leader's arrow points left, to the one behind him. The distance loses its fraction and
    // may be negative: from 100 to an opponent at 130.7 it is 30.
    opponentArrows->SetLeadArrows(isLeading ? Side::Left : Side::Right, static_cast<int>(target.x - own.x),
                                  Vector2(target - *centre));
}

// Who has to make the bike go is told so at once, as a touch screen shows the button for it; who is behind
// the gate only when he waits.
void HUDGame::HelpWithStart() {
    constexpr double patience = 3;  // seconds
    const GameCore& race = shownMode->gameCore;
    const bool hasToGo = shownMode->gameInput.isGoAwaited();
    const bool canStart = (hasToGo || !race.hasRaceStarted) && !race.isPaused &&
                          race.permissions.allowPlayerInput && race.permissions.allowPlayerToThrottle &&
                          !shownMode->isWatchingReplay() && !shownMode->currentPlayer()->hasCrossedFinishLine;
    const bool isTold = firstSteps->isActiveItself() || shownDevice == Device::TouchScreen;
    // Any frame in which he cannot start, or already sees what to press, sets the wait back to
    // zero, so only an unbroken wait counts.
    timeAtGate = canStart && !isTold ? timeAtGate + Application::Current().clock.frameTime : 0;
    // With a threshold of 0 the hint comes as soon as any frame time has been added; at the gate
    // it takes more than 3 seconds.
    const bool isHinting = timeAtGate > (hasToGo ? 0 : patience);
    // Nothing below runs while the hint stays as it is, so the driving help is switched only when
    // the hint comes or goes.
    if (startHint->isActiveItself() == isHinting) return;
    startHint->SetActive(isHinting);
    drivingHelp->SetActive(!isHinting && !isTold && !hasDriven);  // below the wheels is room for one
}

// Who leans forward takes the load off the driven wheel, and may stand on a slope for ever.
void HUDGame::HelpWithGrip() {
    constexpr double patience = 3;  // seconds
    constexpr float crawl = 9;      // metres in that time
    const PlayerSnapshot& own = shownMode->currentPlayer()->snapshot;
    const bool tries =
        shownMode->gameCore.hasRaceStarted && !own.isCrashing && own.input.throttle && own.input.leanRight;
    const float way = shownMode->currentPlayer()->distanceTraveled();
    // The mark moves up whenever he lets go, crashes or gets more than 9 metres past it. Held from
    // 120, the hint appears after 3 seconds if he has come no farther than 129, and goes once he
    // passes that.
    if (!tries || way > stuckAt + crawl) {
        stuckAt = way;
        timeStuck = 0;
    }
    timeStuck += Application::Current().clock.frameTime;
    gripHint->SetActive(timeStuck > patience);
}
