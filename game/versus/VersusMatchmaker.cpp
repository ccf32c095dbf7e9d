#include "game/versus/VersusMatchmaker.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Tracks.h"
#include "game/backend/api/Versus.h"
#include "game/backend/records/Stats.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/News.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/Menu.h"
#include "game/menus/Popup.h"
#include "game/play/WayToRace.h"
#include "game/services/Analytics.h"
#include "game/versus/VersusDeleter.h"

using namespace Engine;
using namespace ZarvoNet::API::Qrux::Versus;
using ZarvoNet::AskWithin;
using ZarvoNet::Qrux::UserData::Stats;
using VersusRecord = ZarvoNet::Qrux::UserData::Versus;

namespace {

// In seconds
constexpr double patience = 10;        // with an answer
constexpr double namePatience = 4;     // with that to a question which nothing depends on
constexpr double longestSilence = 20;  // of a server that is asked again and again
constexpr double retryPause = 0.5;     // between two requests of a kind
constexpr double lessonSearch = 10;    // so long the search for the opponent in the tutorial takes at least
constexpr double usualStart = 10;      // from the moment when he is found

VersusRecord& record() {
    return UserDataManager::Get<VersusRecord>().data;
}

Stats& stats() {
    return UserDataManager::Get<Stats>().data;
}

constexpr double introduction = 1.5;  // so long the opponent is seen at least
constexpr int mostRefusals = 3;

int64_t serverMillis() {
    return Utils::TimeUtil::ToServerMillis(Utils::TimeUtil::serverTime());
}

/// The opponent has gone away again.
struct Bailout {};

}  // namespace

VersusMatchmaker& VersusMatchmaker::Matchmake() {
    if (auto* running = FindInScenes<VersusMatchmaker>()) return *running;
    auto& matchmaker = SceneObject::Create("VersusMatchmaker").Add<VersusMatchmaker>();
    matchmaker.began = Application::Current().clock.unscaledTime;
    VersusDeleter::Abort();
    VersusLoadingScreen::Open().InitStandard();
    matchmaker.AllowToCancel(true);
    News<VersusSearchNews>()({});
    matchmaker.Run();
    return matchmaker;
}

// --- The one way through

Promise<> VersusMatchmaker::Run() {
    std::optional<Failure> failure;
    try {
        co_await Service<VersusLoadingScreen>().fadeInCompletePromise();
        co_await EnterRace();
    } catch (const Rejection& rejection) {
        failure = rejection.failure;
    }
    End(!failure);
    if (!failure) co_return;
    if (failure->As<Bailout>())
        GenericErrorPopup::Open()->Init(Localisation::Text("Menus/Versus/BailoutTitle"),
                                        Localisation::Text("Menus/Versus/Bailout"));
    else
        GenericErrorPopup::Open()->Init(*failure);
}

void VersusMatchmaker::AllowToCancel(bool isAllowed) {
    VersusLoadingScreen& screen = Service<VersusLoadingScreen>();
    screen.SetEnableCancelButton(isAllowed);
    screen.onClickCancel = {};
    if (isAllowed)
        screen.onClickCancel = [self = Ref(*this)] {
            if (self) self->Cancel();
        };
}

// He is found, and the race is there before long, as a rule.
Routine VersusMatchmaker::AllowToCancelLater() {
    AllowToCancel(false);
    co_await UnscaledSeconds(usualStart);
    AllowToCancel(true);
}

void VersusMatchmaker::Cancel() {
    Analytics::VersusStartRaceCancel(numRequests, Application::Current().clock.unscaledTime - began);
    End(false);
}

// The race has taken over, or everything is as it was before.
void VersusMatchmaker::End(bool hasRace) {
    if (!hasRace) {
        if (isSearching) VersusDeleter::CancelChallenge();
        if (mode) mode->object().RemoveNow();
        if (onCancel) onCancel();
        const Menu<>* menu = Menu<>::current();
        if (menu && menu->isMenuStash() && !FindInScenes<GameMode>()) Menu<>::Unstash();
    }
    Service<VersusLoadingScreen>().Close();
    object().RemoveNow();
}

void VersusMatchmaker::OnQuit() {
    if (isSearching) CancelChallenge::SendRequest(Application::Current().helper());
}

Promise<> VersusMatchmaker::EnterRace() {
    // He may be in a match on another device, or have had his lesson there. So nothing begins before the
    // server answers, which also tells the time that a match is measured by.
    const auto asked = Insist<ZarvoNet::API::GetServerTime>({});
    co_await asked;
    const std::vector updates{UserDataManager::Get<VersusRecord>().Download(*this),
                              UserDataManager::Get<Stats>().Download(*this)};
    co_await AllSettled(updates);
    const auto fetching = VersusRecord::FetchChallenges(*this);
    co_await fetching;
    if (stats().isVersusTutorialCompleted() && record().currentChallenge &&
        !record().currentChallenge->isTutorial)
        co_return co_await Resume();
    Analytics::VersusStartRace(stats().versusMatchesPlayed, record().trophies, record().tier);
    if (stats().isVersusTutorialCompleted())
        co_await StartNewRace();
    else
        co_await StartLesson();
}

// --- What all ways share

template <class Operation>
Promise<typename Operation::Response> VersusMatchmaker::Insist(typename Operation::Request request) {
    int refusals = 0;
    const Clock& clock = Application::Current().clock;
    const double end = clock.unscaledTime + longestSilence;
    while (true) {
        const auto asked = AskWithin<Operation>(*this, patience, request);
        const auto answer = co_await asked;
        if (answer) co_return *answer.answer;
        constexpr bool isForBot = std::is_same_v<Operation, MatchmakeBotChallenge>;
        if (isForBot || std::is_same_v<Operation, MatchmakeChallenge>)
            Analytics::VersusStartRaceFailed(isForBot);
        const bool isVain = answer.isRefused() ? ++refusals == mostRefusals : clock.unscaledTime >= end;
        if (isVain) throw Rejection(answer.failure);
        co_await UnscaledSeconds(retryPause);
    }
}

// Without one that the server knows he gets any name.
Promise<> VersusMatchmaker::FindOpponentName(std::string userId) {
    opponent.userId = userId;
    const auto asked = AskWithin<ZarvoNet::API::Qrux::GetUser>(*this, namePatience, {.userId = userId});
    const auto answer = co_await asked;
    opponent.username = answer ? answer->user.username : "";
    if (opponent.username.empty()) opponent.username = VersusMode::Opponent::GetRandomName();
    ShowOpponent();
}

void VersusMatchmaker::ShowOpponent() {
    StartRoutine(AllowToCancelLater());
    Service<VersusLoadingScreen>().OpponentFound(opponent.userId, opponent.username);
}

Promise<VersusMatchmaker::Mode> VersusMatchmaker::LoadRace(std::string levelId, bool isLesson) {
    const auto finding = LevelManager::LoadLevelMeta(*this, levelId);
    const auto meta = co_await finding;
    if (auto* popup = Popup<>::current()) popup->Close();
    WayToRace::ParkMenus();
    const auto loading = VersusMode::LoadGame(meta, isLesson, opponent);
    mode = FindInScenes<VersusMode>();
    co_await UnscaledSeconds(introduction);
    co_return co_await loading;
}

// --- The tutorial

Promise<std::vector<std::string>> VersusMatchmaker::FetchLevelPack(Component& listener,
                                                                   std::string levelPackName) {
    using ZarvoNet::API::Qrux::GetLevelPack;
    const auto request = GetLevelPack::SendRequest(listener, {.packId = levelPackName});
    const auto answer = co_await request;
    if (answer.levelIds.empty()) {
        const std::string message = "Response did not contain any levelIds for packId " + levelPackName;
        Log::Warning(message);
        throw Rejection(message);
    }
    LevelManager::LoadLevelMetas(Application::Current().helper(), answer.levelIds);
    co_return answer.levelIds;
}

Promise<> VersusMatchmaker::StartLesson() {
    const auto fetching = FetchLevelPack(*this, "versus-onboarding");
    const auto levels = co_await fetching;
    const Clock& clock = Application::Current().clock;
    opponent.username = VersusMode::Opponent::GetRandomName();
    const auto index = static_cast<size_t>(stats().versusMatchesPlayed) % levels.size();
    const std::string levelId = levels[index];
    // He is found when half of the time is over, and until then the player can change his mind.
    co_await Until([&] { return clock.unscaledTime - began > lessonSearch / 2; });
    ShowOpponent();
    Service<VersusLoadingScreen>().SetOpponentTrophyCount(0);
    const auto loading = LoadRace(levelId, true);
    const Mode race = co_await loading;
    co_await Until([&] { return clock.unscaledTime - began > lessonSearch; });
    race->StartTutorialRace();
    Analytics::VersusStartRaceOnboarding(stats().versusMatchesPlayed, record().trophies, record().tier);
}

// --- A race that has begun before

Promise<> VersusMatchmaker::Resume() {
    opponent = {record().currentOpponentUserId, record().currentOpponentUsername};
    ShowOpponent();
    const auto& bot = record().currentBotChallenge;
    Service<VersusLoadingScreen>().SetOpponentTrophyCount(
        record().isRacingBot && bot
            ? bot->trophies
            : record().currentOpponentChallenge.value_or(Challenge()).trophiesBeforeChallenge);
    const std::string levelId = record().currentLevelId;
    const auto loading = LoadRace(levelId, false);
    const Mode race = co_await loading;
    race->ResumeCurrentChallenge();
    Analytics::VersusRejoinRace();
}

// --- A new one

Promise<> VersusMatchmaker::StartNewRace() {
    isSearching = true;
    searchBegan = serverMillis();
    while (true) {
        const MatchmakeChallenge::Request request{.challengeSeconds = Challenge::defaultChallengeSeconds(),
                                                  .initialRequestTime = searchBegan,
                                                  .lastPlayedTracks = record().lastPlayedTracks};
        const auto asked = Insist<MatchmakeChallenge>(request);
        const auto answer = co_await asked;
        ++numRequests;
        if (answer.matchmakingTimedOut) co_return co_await StartAgainstBot();
        if (!answer.opponentUserId.empty() && !answer.levelId.empty()) {
            const std::string userId = answer.opponentUserId, levelId = answer.levelId;
            const auto starting = StartAgainstPlayer(userId, levelId);
            const bool hasStarted = co_await starting;
            if (hasStarted) co_return;
            AllowToCancel(true);
        }
        co_await UnscaledSeconds(retryPause);
    }
}

Analytics::VersusSearch VersusMatchmaker::DescribeSearch(int trophyDifference) const {
    return {.seconds = static_cast<double>(serverMillis() - searchBegan) / 1000,
            .trophyDifference = trophyDifference,
            .requests = numRequests};
}

Promise<bool> VersusMatchmaker::StartAgainstPlayer(std::string userId, std::string levelId) {
    StartRoutine(AllowToCancelLater());
    StartChallenge::Response started;
    while (true) {
        const auto asked = Insist<StartChallenge>({.opponentUserId = userId});
        started = co_await asked;
        if (started.canceled) co_return false;
        if (started.isReady()) break;
        co_await UnscaledSeconds(retryPause);  // he does not know yet that he has been found
    }
    isSearching = false;
    const Challenge &mine = *started.challenge, &theirs = *started.opponentChallenge;
    Service<VersusLoadingScreen>().SetOpponentTrophyCount(theirs.trophiesBeforeChallenge);
    const auto naming = FindOpponentName(userId);
    co_await naming;
    VersusMode::Remember({.challenge = mine, .opponentChallenge = theirs}, opponent, levelId);
    const auto loading = LoadRace(levelId, false);
    const Mode race = co_await loading;
    race->StartRace(mine, theirs);
    Analytics::VersusStartRaceHuman(
        stats().versusMatchesPlayed, record().trophies, record().tier,
        DescribeSearch(mine.trophiesBeforeChallenge - theirs.trophiesBeforeChallenge));
    co_return true;
}

Promise<> VersusMatchmaker::StartAgainstBot() {
    Log::Info("Versus switching to matchmaking with bots.");
    MatchmakeBotChallenge::Response found;
    while (found.botId == 0) {
        const MatchmakeBotChallenge::Request request{.lastPlayedTracks = record().lastPlayedTracks};
        const auto asked = Insist<MatchmakeBotChallenge>(request);
        found = co_await asked;
        ++numRequests;
    }
    isSearching = false;
    Service<VersusLoadingScreen>().SetOpponentTrophyCount(found.opponentTrophyCount);
    const std::string userId = found.opponentUserId;
    const auto naming = FindOpponentName(userId);
    co_await naming;
    const auto asked = Insist<StartBotChallenge>(
        {.botId = found.botId, .challengeSeconds = Challenge::defaultChallengeSeconds()});
    const auto started = co_await asked;
    if (started.canceled || !started.challenge || !started.botChallenge) throw Rejection(Bailout());
    const Challenge& mine = *started.challenge;
    const BotChallenge& bot = *started.botChallenge;
    const std::string levelId = bot.levelId;
    VersusMode::Remember({.challenge = mine, .opponentChallenge = Challenge(), .botChallenge = bot}, opponent,
                         levelId);
    const auto loading = LoadRace(levelId, false);
    const Mode race = co_await loading;
    race->StartBotRace(mine, bot);
    Analytics::VersusStartRaceBot(stats().versusMatchesPlayed, record().trophies, record().tier,
                                  DescribeSearch(mine.trophiesBeforeChallenge - bot.trophies));
}
