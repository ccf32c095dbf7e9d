/*
 * Drives the menu between the runs of a versus match and at its result. Init takes the mode and
 * draws the first state; from then on OnFrame redraws clock and riders from the mode's match, and
 * the menu itself remembers only who led last. ShowResult ends that by setting hasResult, swaps
 * clock and restart for trophies and the ways out, and locks these while a bag is unclaimed.
 * Leaving and starting a new race both go through AdsManager first.
 */
#include "game/versus/VersusEndRaceMenu.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/GlobalSettings.h"
#include "game/foundation/News.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/services/AdsManager.h"
#include "game/services/Audio.h"
#include "game/showroom/ThingPicture.h"
#include "game/store/LootBoxPopup.h"
#include "game/versus/VersusMatchmaker.h"
#include "game/versus/VersusMode.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(VersusEndRaceMenu)

void VersusEndRaceMenu::Init(VersusMode& mode) {
    versusMode = mode;
    you->nameLabel->text = Service<ZarvoNet::GlobalSettings>().playerUsername();
    you->avatar->LoadAvatar();
    opponent->nameLabel->text = mode.opponent.username;
    opponent->avatar->LoadAvatar(mode.opponent.userId);
    ShowClock();
    ShowRiders();
}

void VersusEndRaceMenu::OnEnter() {
    Service<Audio>().MusicFadeToVolume(0.5f, 2);
    Service<AdsManager>().autoRequest = true;
}

void VersusEndRaceMenu::OnLeave() {
    Service<Audio>().MusicFadeToVolume(1, 0.5f);
    Service<AdsManager>().autoRequest = false;
}

// --- While the match goes on

void VersusEndRaceMenu::OnFrame() {
    // After the result ShowClock must not run again, since it would switch closeButton and trophy
    // back according to canLeave.
    if (!versusMode || hasResult) return;
    ShowClock();
    ShowRiders();
}

void VersusEndRaceMenu::ShowClock() {
    const double left = versusMode->timeLeft();
    // Rounded up, so 0.3 seconds show as 1 and zero appears only when the time is over.
    Utils::RaceTimeUtil::FormatShortTimeFast(static_cast<float>(std::ceil(left)), clock->text);
    const bool isOver = left <= 0;
    // With 90 of 120 seconds left the dial stands at 0.75; once the time is over it is full again,
    // in red. The lower bound of 1 keeps a clock of zero seconds from dividing by zero.
    dial->value = isOver ? 1 : static_cast<float>(left / std::max(versusMode->match->clock.seconds, 1));
    dial->colour = clockIcon->colour = Style::ColourOf(isOver ? "red" : "lagoon");
    clock->colour = Style::ColourOf(isOver ? "red" : "ink");
    closeButton->SetActive(versusMode->canLeave());
    trophy->SetActive(!versusMode->canLeave());
    restartButton->isInteractable = !isOver;
    watchButton->isInteractable = versusMode->canWatchReplay();
    hint->text = TellWhatCounts(isOver);
}

// The first case that fits wins: a lost connection hides all else, and an opponent who gave up
// matters more than the usual hints about time.
std::string VersusEndRaceMenu::TellWhatCounts(bool isOver) const {
    const VersusMatch& match = *versusMode->match;
    if (!match.isConnected) return Localisation::Text("Menus/Versus/NoConnection");
    if (match.hasOpponentGivenUp)
        return Localisation::Text(isOver ? "Menus/Versus/OpponentLeft" : "Menus/Versus/OnlyFinish");
    if (!isOver) return Localisation::Text("Menus/Versus/BestRunCounts");
    std::string wait;
    if (const auto opponentLeft = match.opponentSecondsLeft())
        Utils::RaceTimeUtil::FormatShortTimeFast(static_cast<float>(*opponentLeft), wait);
    return Localisation::Text("Menus/Versus/SessionOver", {{"TIME", wait}});
}

// Who is as fast as his opponent does not lead.
void VersusEndRaceMenu::ShowRiders() {
    const VersusMatch& match = *versusMode->match;
    const auto timeOf = [](const Challenge& side) {
        return side.finishTime ? std::optional(static_cast<float>(*side.finishTime)) : std::nullopt;
    };
    const auto yours = timeOf(match.challenge), theirs = timeOf(match.opponentChallenge);
    // CompareTo is negative when the player is ahead, so a tie leaves the lead with the opponent.
    // If the opponent gave up, the player leads even without a time.
    ShowLeader(match.hasOpponentGivenUp || match.challenge.CompareTo(match.opponentChallenge) < 0);
    // Only who is behind has a gap.
    const auto none = std::optional<float>();
    // With 31.2 against 30.5 the player is behind: his panel gets 30.5 to measure the gap against,
    // the opponent's gets none.
    you->SetTime(Localisation::Text("Menus/Versus/YourTime"), yours, *isLeading ? none : theirs);
    opponent->SetTime(Localisation::Text(match.hasOpponentGivenUp ? "Menus/Versus/GaveUp"
                                         : *isLeading             ? "Menus/Versus/OpponentTime"
                                                                  : "Menus/Versus/LeaderTime"),
                      theirs, *isLeading ? yours : none);
}

// The two panels glide past each other.
void VersusEndRaceMenu::ShowLeader(bool isYou) {
    constexpr double seconds = 0.5;
    // Before the first call isLeading is empty and equals neither value, so the panels are set up
    // at least once.
    if (isLeading == isYou) return;
    // This asks whether the old optional was empty, not whether it held false.
    const bool isFirstTime = !std::exchange(isLeading, isYou);
    title->text = Localisation::Text(isYou ? "Menus/EndRace/Place1" : "Menus/EndRace/Place2");
    for (RacerPanel* panel : {you.get(), opponent.get()}) {
        Rectangle& place = *panel->object().Find<Rectangle>();
        const float before = place.position().y;
        panel->SetLeading((panel == you.get()) == isYou);
        // SetLeading has already moved the panel, so the shift first puts it back where it was.
        // From y 100 to -100 it begins at 200 and runs to 0.
        if (!isFirstTime)
            Animate(*this).Unscaled().Change(place, &Rectangle::shift,
                                             {Vector2(0, before - place.position().y), Vector2(0)}, seconds,
                                             Ease::CubicInOut);
    }
}

void VersusEndRaceMenu::OnClickRestartButton() {
    // Kept in a local, since the menu's own members may be gone after CloseImmediate.
    const Ref<VersusMode> mode = versusMode;
    CloseImmediate();
    if (mode) mode->Restart();
}

void VersusEndRaceMenu::OnClickWatchButton() {
    if (versusMode->canWatchReplay()) versusMode->WatchBestRun();
}

// --- The result

void VersusEndRaceMenu::ShowResult(const std::optional<VersusOutcome>& outcome) {
    Service<EventSystem>().BeginUnasked();
    // Must come before the title is set, as a change of leader writes a title of its own.
    ShowRiders();
    hasResult = true;
    // Seen from the player: negative is won, positive is lost, and the opponent's trophies get the
    // opposite sign. Without an outcome the 0 does not read as a draw, because the title tests for
    // the outcome first.
    const int comparison = outcome ? outcome->comparison : 0;
    title->text = Localisation::Text(!outcome         ? "Menus/Versus/NoResult"
                                     : comparison < 0 ? "Menus/Versus/Won"
                                     : comparison > 0 ? "Menus/Versus/Lost"
                                                      : "Menus/Versus/Draw");
    for (SceneObject* part : {sign.get(), clockPanel.get(), closeButton.get(), &restartButton->object()})
        part->SetActive(false);
    trophy->SetActive(true);
    menuButton->object().SetActive(true);
    constexpr Vector2 besideMenu{272, 36};
    watchButton->object().Find<Rectangle>()->SetPosition(besideMenu);
    newRaceButton->object().SetActive(true);
    if (outcome) {
        MoveGaps();
        yourTrophies->Show(versusMode->match->challenge, comparison);
        opponentTrophies->Show(versusMode->match->opponentChallenge, -comparison);
    }
    const bool hasBag = outcome && outcome->bag;
    bagPanel->SetActive(hasBag);
    if (hasBag) {
        bag->ShowBag(outcome->bag->rarityEnum);
        bagName->text = Localisation::Text(outcome->bag->nameLocalizeKey);
    }
    // With a bag both ways out stay locked until the popup opened by OnClickClaimNewLootBox has
    // closed.
    AllowToLeave(!hasBag);
    if (outcome) News<VersusResultNews>()({*this, outcome->hasWon()});
}

// Below the times, since the trophies take their place.
void VersusEndRaceMenu::MoveGaps() const {
    for (const RacerPanel* panel : {you.get(), opponent.get()}) {
        Rectangle& gap = *panel->gapNode->Find<Rectangle>();
        gap.SetCorner({0, 1});
        gap.SetPosition({300, -164});
        gap.SetSize({96, 32});
    }
}

void VersusEndRaceMenu::AllowToLeave(bool isAllowed) {
    menuButton->isInteractable = newRaceButton->isInteractable = isAllowed;
}

void VersusEndRaceMenu::OnClickClaimNewLootBox() {
    using Utils::TimeUtil::hasServerTime;
    if (!hasServerTime())
        return GenericErrorPopup::Open()->Init(Localisation::Text("Errors/NoConnection"),
                                               Localisation::Text("Errors/ConnectDetails"));
    LootBoxPopup& popup = *LootBoxPopup::Open();
    popup.Init();
    // The popup's callback holds a Ref and tests it, since the menu may be gone by the time the
    // popup closes.
    popup.onClose = [menu = Ref(*this)] {
        if (!menu) return;
        menu->bagPanel->SetActive(false);
        menu->AllowToLeave(true);
    };
}

void VersusEndRaceMenu::OnClickClose() {
    // Being called does not mean he may leave: before the result closeButton must show, which
    // follows canLeave, and afterwards menuButton must be unlocked.
    if (hasResult ? !menuButton->isInteractable : !closeButton->isActive()) return;
    Service<AdsManager>().LevelCompleted().Finally(*this, [this] {
        if (versusMode) versusMode->ExitToMenu();
    });
}

void VersusEndRaceMenu::OnClickNewRace() {
    Service<AdsManager>().LevelCompleted().Finally(*this, [this] {
        // The search lies over this menu, and takes it away as soon as there is a race.
        VersusMatchmaker::Matchmake().onCancel = [mode = versusMode] {
            // Calling off the search leaves the match instead of returning here. The mode is
            // captured by itself, so this does not need the menu any more.
            if (mode) mode->ExitToMenu();
        };
    });
}
