/*
 * Drives the versus button of the main menu as a small state machine. InitState reads the player's
 * record and chooses: no match gives PlayNew, a match with incomplete data is fetched first, and a
 * complete one is followed until it ends. ShowOutcome then either waits for the player to claim a
 * win or books the result at once, and both ways lead back to InitState. Show is the one place
 * where the state changes, and OnFrame keeps the clock and the record in view.
 */
#include "game/versus/MainMenuVersusButton.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Control.h"
#include "game/account/LoginPopup.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/CareerManager.h"
#include "game/economy/VersusRanking.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/DownloadAssets.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/play/BetaLogic.h"
#include "game/services/Analytics.h"
#include "game/store/LootBoxPopup.h"
#include "game/versus/VersusMatchmaker.h"
#include "game/versus/VersusOutcome.h"

#include <cmath>
#include <map>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Versus;

ENGINE_TYPE(MainMenuVersusButton)

namespace {

using State = MainMenuVersusButton::State;

// A reference into the manager's data, so that writing to it changes what Save stores.
Versus& record() {
    return UserDataManager::Get<Versus>().data;
}

const auto& league() {
    return VersusRanking::GetRanking(std::max(record().tier, 1));
}

struct Look {
    Slab::Look slab{};
    const char* icon = "";
    const char* label = "";
    const char* note = "";  ///< empty where it tells how the player stands
};
// Each state needs an entry, since Show looks it up with at(), which throws for a missing one.
const std::map<State, Look> looks{
    {State::Locked, {Slab::Look::Dark, "Icons/lock", "Menus/Main/Versus", "Menus/Versus/Locked"}},
    {State::PlayNew, {Slab::Look::Second, "Icons/versus", "Menus/Main/Versus"}},
    {State::Loading, {Slab::Look::Second, "Icons/versus", "Menus/Main/Versus", "Menus/Versus/Loading"}},
    {State::Waiting, {Slab::Look::Second, "Icons/timer", "Menus/Main/Versus"}},
    {State::Claim, {Slab::Look::Second, "Icons/bag", "Menus/Versus/Won", "Menus/Versus/ClaimBag"}},
    {State::NoConnection, {Slab::Look::Dark, "Icons/warning", "Menus/Main/Versus", "Menus/Versus/TryAgain"}},
};

void Matchmake() {
    // Hangs on the application's helper and not on the button, so leaving the menu does not tie up
    // the download.
    DownloadAssets::EnsureDownloadCompleted(Application::Current().helper(), AssetBundleGroup::main).Done([] {
        VersusMatchmaker::Matchmake();
    });
}

}  // namespace

void MainMenuVersusButton::InitState() {
    if (match) match->RemoveNow();
    // Noted before any way out, because OnFrame compares it with the record and would otherwise
    // call InitState in each frame.
    shownMatch = record().currentChallengeId;
    if (shownMatch.empty()) return Show(State::PlayNew);
    if (record().isCurrentChallengeUpdated() && record().isCurrentOpponentChallengeUpdated() &&
        record().isCurrentBotChallengeUpdated())
        return FollowMatch();
    Show(State::Loading);
    const auto fetching = Versus::FetchChallenges(*this);
    // Starts over, and judges again by what the record holds after the fetch.
    fetching.Done(*this, [this] { InitState(); });
    fetching.Fail(*this, [this](const Failure& failure) {
        Log::Warning("The match cannot be shown: " + ErrorUtil::GetDetailedMessage(failure));
        Show(State::NoConnection);
    });
}

void MainMenuVersusButton::OnHide() {
    if (match) match->RemoveNow();
}

// --- What it shows

void MainMenuVersusButton::Show(State newState) {
    // Callers ask for PlayNew; whether that means Locked is decided here.
    state = newState == State::PlayNew && !CareerManager::isVersusUnlocked() ? State::Locked : newState;
    const Look& look = looks.at(state);
    slab->look = look.slab;
    icon->object().SetActive(state != State::Loading);
    wheel->SetActive(state == State::Loading);
    icon->texture = Resources::Load<Texture>(look.icon);
    label->SetTerm(look.label);
    forfeitButton->SetActive(false);
    // The wish is used up only in PlayNew, because && skips the exchange in any other state, where
    // it waits for its turn.
    highlight->SetActive(state == State::PlayNew && std::exchange(shouldHighlight, false));
    if (highlight->isActiveItself()) Service<Chooser>().GoOn(*object().Find<Button>());
    if (state == State::Waiting)
        ShowTimeLeft();
    else
        note->text = Localisation::Text(state == State::PlayNew ? league().localizationKey : look.note);
}

bool MainMenuVersusButton::isEnding() const {
    // Reads the match unchecked, so callers must know that there is one.
    return match->hasGivenUp || match->timeLeft() <= 0;
}

void MainMenuVersusButton::OnFrame() {
    if (shownMatch != record().currentChallengeId) InitState();  // another device has begun or ended one
    // OnHide removes the match but leaves the state at Waiting, hence the second test.
    if (state == State::Waiting && match) ShowTimeLeft();
}

// Lagoon while he leads.
void MainMenuVersusButton::ShowTimeLeft() {
    slab->look =
        match->challenge.CompareTo(match->opponentChallenge) < 0 ? Slab::Look::Second : Slab::Look::Boss;
    // Rounded up, so that 0.3 seconds left still reads as 1 and not as 0.
    const double left = std::ceil(match->timeLeft());
    forfeitButton->SetActive(!isEnding());
    note->text =
        !match->isConnected ? Localisation::Text("Errors/NoConnection")
        : isEnding()
            ? Localisation::Text("Menus/Versus/PleaseWait")
            : Localisation::Text("Menus/Versus/TimeLeft",
                                 {{"TIME", Utils::TimeUtil::ToUIString(TimeSpan::Seconds(left), -4, true)}});
}

void MainMenuVersusButton::SuggestPlaying() {
    shouldHighlight = true;
    if (state == State::PlayNew && isActive()) Show(state);  // else when the menu enters
}

void MainMenuVersusButton::ShowTrophies(const Challenge& mine) {
    const int wonOrLost = mine.trophiesWonOrLost;
    if (wonOrLost == 0) return;
    // A loss brings its own minus sign: 12 becomes "+12", -8 stays "-8".
    trophiesLabel->text = (wonOrLost > 0 ? "+" : "") + std::to_string(wonOrLost);
    SceneObject& sign = *trophiesLabel->object().parent();
    sign.SetActive(true);
    Animate(*this)
        .Unscaled()
        .Scale(sign, {0.4f, 1}, 0.26, Ease::BackOut)
        .Wait(2)
        .Scale(sign, 0, 0.2, Ease::QuadIn)
        .Call([sign = Ref(sign)] {
            // The object may be gone by the time the animation ends, more than two seconds later.
            if (sign) sign->SetActive(false);
        });
    // Has to be in the record before trophies->Show, which displays the recorded count first.
    record().trophies = mine.trophiesAfterChallenge();
    UserDataManager::Get<Versus>().Save();
    trophies->Show();
}

// --- The match that he is in

void MainMenuVersusButton::FollowMatch() {
    match = VersusMatch::FromRecord(object());
    match->isAway = true;
    // Needs the match to be set already, as showing Waiting reads its time and both challenges.
    Show(State::Waiting);
    const auto played = match->Play();
    played.Done(*this, [this] { ShowOutcome(); });
    played.Fail(*this, [this](const Failure& failure) {
        Log::Warning("The match ends without a result: " + ErrorUtil::GetDetailedMessage(failure));
        // Dropped before InitState looks at the record again.
        VersusOutcome::Drop(*match);
        InitState();
    });
}

void MainMenuVersusButton::ShowOutcome() {
    const Challenge& mine = match->challenge;
    // The trophies are announced once for each match: the exchange stores this id and returns the
    // one before, so a second outcome of the same match finds them equal.
    if (std::exchange(toldMatch, mine.id) != mine.id) ShowTrophies(mine);
    // A win stays unbooked until the player claims it. A draw or a loss has nothing to claim and
    // is booked right below.
    if (mine.CompareTo(match->opponentChallenge) < 0) return Show(State::Claim);
    Analytics::VersusFinishRaceMainMenu(VersusOutcome::Book(*match).report);
    InitState();
}

void MainMenuVersusButton::Claim() {
    // Without the server's time nothing is booked, and the state stays at Claim for another try.
    if (!Utils::TimeUtil::hasServerTime())
        return GenericErrorPopup::Open()->Init(Localisation::Text("Errors/Connect"),
                                               Localisation::Text("Errors/ConnectDetails"));
    // Kept by value, so that the report can still be sent after InitState has removed the match.
    const VersusOutcome outcome = VersusOutcome::Book(*match);
    if (outcome.bag) LootBoxPopup::Open()->Init();
    InitState();
    Analytics::VersusFinishRaceMainMenu(outcome.report);
}

// --- What the player does

void MainMenuVersusButton::OnClick() {
    if (state == State::Claim) return Claim();
    if (state == State::NoConnection) return InitState();
    // Comes after the test for Claim, since a match that is won may have no time left and the
    // click would be lost here. A click on a match that still has time goes on to PlayNew.
    if (state == State::Loading || (match && isEnding())) return;
    if (isUnlocked())
        PlayNew();
    else
        AlertPopup::Show(AlertPopup::Type::Ok, "Menus/Main/Versus", "Menus/Versus/LockedMessage");
}

// An account that he had before may not have come so far.
void MainMenuVersusButton::PlayNew() {
    LoginPopup::SignInFor(
        [] {
            if (CareerManager::isVersusUnlocked()) Matchmake();
        },
        true);
}

void MainMenuVersusButton::OnClickForfeit() {
    AlertPopup::Show(AlertPopup::Type::Warning, "Menus/Versus/GiveUpTitle", "Menus/Versus/GiveUp")
        .Done(*this, [this](AlertPopup::Button answer) {
            // The match may have ended or been removed while the question was open.
            if (answer != AlertPopup::Button::Yes || !match) return;
            Analytics::VersusForfeitRace(record().isRacingBot);
            // From here isEnding is true: the next frame hides the forfeit button and asks the
            // player to wait.
            match->hasGivenUp = true;
        });
}
