/*
 * Plays random evenings of one player who uses two devices in turn, against a server in the same
 * process that fails, loses answers, is late or falls back to an old database. Each step changes
 * the game and also notes the change in the test's own books: what was done at all, and what was
 * surely saved. Start kills the program that runs and begins the next, so only one game runs at a
 * time. At the end both devices exchange what they have; their state must be alike and lie between
 * what was kept and what was done.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Json.h"
#include "engine/data/Service.h"
#include "engine/net/WebRequest.h"
#include "game/account/AccountCare.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/records/Onboarding.h"
#include "game/backend/records/Profile.h"
#include "game/backend/records/Settings.h"
#include "game/backend/records/Stats.h"
#include "game/economy/Catalogues.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Reward.h"
#include "game/economy/StoreManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/Equipment.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/economy/records/RaceEvents.h"
#include "game/economy/records/StoreInfo.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/FileUtil.h"
#include "game/levels/DraftManager.h"
#include "game/missions/MissionManager.h"
#include "game/missions/Missions.h"
#include "game/services/GameABTests.h"
#include "game/simulation/HighscoreManager.h"
#include "server/Board.h"
#include "server/Operations.h"
#include "tests/TemporaryFolder.h"
#include "tests/game/economy/SmallTables.h"
#include "tests/server/TestClient.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <random>
#include <set>

#include <gtest/gtest.h>

namespace Highscores = ZarvoNet::HighscoreManager;
using ZarvoNet::API::Qrux::SetHighscore;
using ZarvoNet::Qrux::Wallet;
using namespace ZarvoNet::Qrux::UserData;

namespace {

// The servers' clocks and lastTime both begin here, so that game and server agree from the first
// start on.
const Engine::DateTime firstEvening = Engine::DateTime::FromDate(2026, 6, 1);

// The game's server, on bad days. There is no network between: an answer comes with the next frame.
class FrailServer {
public:
    enum class Mood { Answers, Fails, LosesItsAnswers, IsLate };

    // Answers is the first value and therefore the mood to begin with. Fails does nothing with a
    // request, LosesItsAnswers does the work but the device hears of a failure, and IsLate reports
    // a failure now and does the work at CatchUp. A device may thus send again what the server has
    // already done or will still do.
    Mood mood{};
    /// Its track of this board has another shape, so nobody can have ridden what is sent.
    std::string otherTrack;

    /// Takes the place of the network for the program that runs now.
    void Serve(Engine::Application& application) {
        // The request is worked on within the call, but its promise settles only when Deliver runs
        // in the input phase of a frame. The next Serve replaces this function, so requests go to
        // the server that was named last.
        Engine::WebRequest::substitute() = [this](const Engine::WebRequest& request) {
            return answers.emplace_back(Receive(request)).first.promise();
        };
        application.loop.AddWork(Engine::FrameLoop::Phase::Input, [this] { Deliver(); });
    }
    /// That program has been killed.
    void HangUp() { answers.clear(); }
    // What is late arrives after all.
    void CatchUp() {
        for (const auto& request : std::exchange(late, {})) Work(request);
    }
    /// With an old database it comes back with what it had when it died the last time.
    void DieAndComeBack(bool hasOldDatabase) {
        // The time is read first because the clock goes with the program.
        const Engine::DateTime now = program->operations.clock.utcNow();
        // The database has to be closed before its file is copied or overwritten.
        program.reset();
        late.clear();
        auto from = folder.path / "server.sqlite", to = folder.path / "copy.sqlite";
        // A plain death writes the copy, and one with an old database puts that copy back. After
        // deaths at steps 1000 and 2000, the one at 3000 returns to the state of 2000, unless
        // SaveDatabase has made a newer copy since. A copy must exist by then.
        if (hasOldDatabase) std::swap(from, to);
        std::filesystem::copy_file(from, to, std::filesystem::copy_options::overwrite_existing);
        program.emplace(folder.path, now);
    }
    /// So that it does not come back with an older one.
    void SaveDatabase() const {
        const auto copy = folder.path / "copy.sqlite";
        // VACUUM INTO refuses a file that already has content. It writes a whole copy while the
        // program keeps its own connection open.
        std::filesystem::remove(copy);
        BackEnd::Database(folder.path / "server.sqlite")
            .Execute(("VACUUM INTO '" + copy.string() + "'").c_str());
    }
    void SetTime(const Engine::DateTime& now) { program->operations.clock.DriveByHand(now); }
    const BackEnd::Operations& operations() const { return program->operations; }

    template <class Function>
    auto Read(const Function& function) {
        return program->storage.Read(function);
    }

private:
    using Request = Engine::WebRequest;
    using Answer = std::pair<Engine::Deferred<Engine::WebAnswer>, std::optional<std::string>>;

    struct Program {
        Program(const std::filesystem::path& folder, const Engine::DateTime& now)
            : storage(folder / "server.sqlite"), operations(storage, folder) {
            operations.clock.DriveByHand(now);
        }
        // Declared before operations, which is built on it and must be destroyed first.
        BackEnd::Storage storage;
        BackEnd::Operations operations;
    };

    std::string Work(const Request& request) const {
        const std::string& json = request.form->fields.at("json");
        // Only a score that comes with a file is refused, and only on the board named in
        // otherTrack; a time alone is still accepted. While otherTrack is empty nothing is
        // refused.
        if (!otherTrack.empty() && request.url.ends_with(SetHighscore::servletPath) &&
            json.find(otherTrack) != std::string::npos && !request.form->files.empty())
            return program->operations.Failure(BackEnd::ResponseStatus::WRONG_PARAMETERS,
                                               "Nobody can do that");
        std::vector<ZarvoNet::ZNFile> files;
        for (const auto& [name, data] : request.form->files) files.push_back({name, data});
        // Cuts as many characters as the address has, so each url must begin with it; what remains
        // is the path.
        return program->operations.Answer(request.url.substr(address.size()), json, std::string(address),
                                          std::move(files), {.isOwner = true});
    }
    // An Answer without text makes Deliver reject the promise. In the late mood the request is
    // kept for CatchUp as well, so the device hears of a failure that is not the last word.
    Answer Receive(const Request& request) {
        if (mood == Mood::Answers) return {{}, Work(request)};
        if (mood == Mood::LosesItsAnswers) Work(request);
        // Files do not overtake each other: each device sends one after the other.
        if (mood == Mood::IsLate && request.form->files.empty()) late.push_back(request);
        return {};
    }
    void Deliver() {
        // The list is taken out before the promises settle. Code that hears an answer may send the
        // next request at once, which would otherwise grow the vector during the loop; so it waits
        // for the next frame.
        for (const auto& [deferred, answer] : std::exchange(answers, {}))
            answer ? deferred.Resolve({200, *answer}) : deferred.Reject("Nobody answers");
    }

    static constexpr std::string_view address = "http://server/";
    // Stands before program, so that the database is closed before its folder is removed.
    const TemporaryFolder folder;
    std::optional<Program> program{std::in_place, folder.path, firstEvening};
    std::vector<Request> late;
    std::vector<Answer> answers;
};

// Holds the two devices, the servers and the books. Each kind of change has an action that draws
// lots and notes what it did, and a check for the end. Keep is what turns a noted change into a
// certain one; Kill forgets the uncertain ones of the run, though they stay among those that may
// have come through.
class TwoDevicesTest : public testing::Test {
protected:
    using Counters = std::map<std::string, Wallet::Currency>;

    // Every change of a counter adds a power of two of its own, so that the sum tells which ones it has.
    struct Changes {
        // With changes of 1, 2 and 4, made is 7. If the first and the last were surely saved, kept
        // is 5, and the game may show 5 or 7 but nothing else.
        int64_t made = 0;  // by anybody
        int64_t kept = 0;  // by a file, for certain
    };
    // What happened once or more often, and how much of it a file has for certain.
    template <class T>
    struct Events {
        // The first is the upper bound and the second the lower. An event of a killed run stays in
        // the first, since it may have reached the disk or the server before.
        std::multiset<T> all, kept;
        std::vector<T> inThisRun;

        // Call it when the thing has happened in the game; it becomes certain with the next Keep,
        // or never if the run is killed first.
        void Add(const T& event) {
            all.insert(event);
            inThisRun.push_back(event);
        }
        void Keep() {
            for (const T& event : std::exchange(inThisRun, {})) kept.insert(event);
        }
    };
    struct Device {
        const TemporaryFolder folder, backup;
        std::pair<FrailServer*, std::string> lastAccount;
        // What it has for certain, and its backup.
        struct Memory {
            // Belongs to the folder: whoever replaces the folder has to replace this memory too,
            // or CheckRuns compares with runs that the folder does not have.
            std::map<std::string, float> runs;  // the best one of its own on each board, in seconds
            std::set<int> deletedTracks;        // their last versions
        };
        Memory memory, memoryOfBackup;
    };
    using Track = std::pair<int, int>;

    static Wallet& wallet() { return Engine::Service<Wallet>(); }
    template <class T>
    static T& Record() {
        return UserDataManager::Get<T>().data;
    }
    static Stats& stats() { return Record<Stats>(); }
    static Career& career() { return Record<Career>(); }
    static LootBoxInfo& bags() { return Record<LootBoxInfo>(); }
    static DraftManager& drafts() { return Engine::Service<DraftManager>(); }
    static std::vector<DailyGoal>& goals() { return Record<Missions>().dailyGoals; }
    static PlayerProgression& progression() { return Record<PlayerProgression>(); }
    /// Calls a function with a value of each type of record.
    template <class Function>
    static void ForEachRecord(Function function) {
        // The values serve only to name their types. Save and AllRecords both go through this
        // list, so a record type that is missing here is neither saved by the test nor compared.
        std::apply([&](const auto&... type) { (function(type), ...); },
                   std::tuple<Career, Equipment, LootBoxInfo, Missions, Onboarding, PlayerProgression,
                              Profile, RaceEvents, Settings, Stats, StoreInfo, Versus>());
    }
    static std::string AllRecords() {
        std::string all;
        ForEachRecord([&]<class T>(const T&) {
            all +=
                Engine::TypeName(typeid(T)) + Engine::Json::Write(Record<T>(), Engine::Json::Dialect::File);
        });
        return all;
    }
    static Counters counters() {
        Counters all{{"soft", wallet().soft}, {"hard", wallet().hard}};
        for (const auto& [id, item] : wallet().items) all[id] = item;
        return all;
    }

    // Between two programs the time is the one that Kill left behind.
    Engine::DateTime Now() const { return application ? application->clock.utcNow() : lastTime; }
    // Runs frames without a limit until the promise is resolved or rejected, so the caller still
    // has to ask which. It needs a running application, and returns the reference it was given, so
    // the promise must live as long as the result is used.
    template <class T>
    const Engine::Promise<T>& Await(const Engine::Promise<T>& promise) {
        while (promise.isPending()) application->RunFrame();
        return promise;
    }
    void PassSecond() {
        // The clock is driven by hand and does not move with the frames, so both are moved.
        application->clock.Advance(1);
        application->loop.RunFrame(1);
    }
    // Gives 0 to end - 1. The same seed draws the same numbers only with the same standard
    // library, because the standard leaves the method of the distribution open.
    int Draw(int end) { return std::uniform_int_distribution(0, end - 1)(random); }

    void Kill() {
        // Read while the application still exists, since Now asks its clock.
        lastTime = Now();
        // Nothing is saved here. Whatever had not been kept is no longer expected, but made and
        // all still allow it.
        madeNow.clear();
        ForEachKind([](auto& events) { events.inThisRun.clear(); });
        for (FrailServer* each : {&server, &friendsServer}) each->HangUp();
        application.reset();
    }
    // Kills the game that runs, and begins it on a device.
    void Start(Device& next) { Start(next, server, {.userId = player.userId, .password = player.password}); }
    void Start(Device& next, FrailServer& at, const ZarvoNet::Credential& account) {
        Kill();
        device = &next;
        // Time goes on by three seconds from one run to the next, for the game and its server
        // alike, and never back, even when the other device takes over.
        const Engine::DateTime later = Now() + Engine::TimeSpan::Seconds(3);
        application.emplace(Engine::Application::Options{.dataFolder = next.folder.path});
        application->clock.DriveByHand(later);
        at.Serve(*application);
        at.SetTime(later);
        auto& settings = Engine::Service<ZarvoNet::GlobalSettings>();
        // The address and the account have to be set before anything is loaded below.
        settings.serverUrl = player.url;
        settings.credential = account;
        GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
        // A stranger has a user id but no password, and plays without this component.
        if (!account.password.empty()) Engine::SceneObject::Create("Account").Add<AccountCare>();
        EXPECT_EQ(LoadTables(Catalogues::Load), "");
        EXPECT_EQ(LoadTables(MissionManager::Load), "");
        const std::vector loads{UserDataManager::LoadAll(application->helper()),
                                Wallet::Load(application->helper())};
        const auto loaded = Engine::AllSettled(loads);
        Await(loaded);
        const std::pair used(&at, account.userId);
        // When the device was last used with another server or account, this one may know nothing
        // of what was told there, so all has to be told again. That also holds for the first
        // start, as lastAccount is still empty. It comes after the loads, when the records are
        // there.
        if (std::exchange(next.lastAccount, used) != used) AccountCare::TellAllAgain();
        UserDataManager::UploadUserData();
        drafts();
    }

    void SynchroniseWallet() {
        const auto synchronised = wallet().Synchronize();
        // Ends on failure too, so callers who need the server's answer set its mood first.
        Await(synchronised);
        Utils::FileUtil::FinishSaves();
    }

    void ChangeWallet() {
        const int kind = Draw(3), item = Draw(30);
        const std::string name = "item" + std::to_string(item);
        // The books are kept for each item and each kind of change: 0 earned, 1 bought, 2 spent.
        // CheckTotals reads the same numbers.
        Changes& changes = made[{name, kind}];
        constexpr int64_t last = int64_t{1} << 46;
        // The highest power of two so far, doubled: after 1 + 2 = 3 it is 2 * 2 = 4, after 7 it is
        // 8. When nothing was made it is 0, and the line below turns it into 1.
        const int64_t next = std::bit_floor(static_cast<uint64_t>(changes.made)) * 2;
        const int64_t amount = std::max<int64_t>(next, 1);
        // Past this limit a counter is left alone, which keeps the sum far from overflowing.
        if (amount > last) return;
        changes.made += amount;
        // The pointer stays good because entries of a std::map do not move when others are added.
        madeNow.emplace_back(&changes, amount);
        const std::function<void()> change[] = {[&] { wallet().EarnItems(name, amount); },
                                                [&] {
                                                    wallet().BuyItems(name, {Draw(20), 0}, amount);
                                                },
                                                [&] { wallet().SpendItems(name, amount); }};
        // Earning none of it makes the entry, so that there is something to spend from.
        if (kind == 2 && !wallet().items.contains(name)) wallet().EarnItems(name, 0);
        change[kind]();
    }

    // What the player has paid and got. Where he does something on both devices, one of them counts.
    struct Standing {
        int64_t spent = 0, given = 0, experience = 0;
    };
    // Counts totals that only grow, not the balance, so that spending and earning cannot cancel
    // each other out.
    static Standing standing() {
        const Wallet::Currency& money = wallet().hard;
        return {money.spent, money.earned + money.bought, wallet().NumItems(Wallet::experienceItem)};
    }
    // Does something that is paid once under a name; false when it could not be done.
    template <class Act>
    bool Pay(const std::string& name, Act act) {
        // The act itself is not asked what it paid; the difference in the wallet tells. When it
        // fails, the books stay as they were.
        const Standing before = standing();
        if (!act()) return false;
        const Standing after = standing();
        const bool isFirst = !payments.contains(name);
        auto& [least, most] = payments[name];
        // The devices may take the same payment with different contents, and only one of them
        // counts in the end. If one got 3 and the other 5, the total may hold 3 to 5 for this
        // name.
        for (const auto number : {&Standing::spent, &Standing::given, &Standing::experience}) {
            const int64_t change = after.*number - before.*number;
            least.*number = isFirst ? change : std::min(least.*number, change);
            most.*number = std::max(most.*number, change);
        }
        paid.Add(name);
        return true;
    }

    // Each track pays once, whichever device wins it.
    void Win() {
        const Track track{1 + Draw(Career::lastZone), Draw(Career::tracksPerZone)};
        // Noted even when the track has paid before, because the career must show it as won in any
        // case.
        wins.Add(track);
        const std::string name = "track" + std::to_string(track.first * 100 + track.second);
        Pay(name, [&] {
            // A name that this wallet knows as done is refused, and Pay then notes nothing. The
            // other device may still do it if it has not heard of it, and that is the case to be
            // tested.
            return wallet().Once(name, [] {
                wallet().EarnExperience(7);
                wallet().EarnHard(3);
                progression().AddXp(7);
            });
        });
        career().UpdateProgress(track.second, track.first, Draw(3), true);
    }

    // Each match brings one bag, of which both devices may hear, and it pays for one opening.
    void WinBag(int match) {
        auto bag = *LootBoxManager::ReceiveNewSpecificLootBox("bag_common_t1");
        bag.id = "match" + std::to_string(match);
        // A bag whose end the wallet knows must not come back, although the other device may hear
        // of its match later.
        if (wallet().WasDone(LootBoxInfo::EndOf(bag))) return;
        LootBoxManager::ReceiveTemporaryLootBox(bag);
        wonBags.Add(bag.id);
    }
    void UseBag() {
        using namespace LootBoxManager;
        UpdateBoxes();
        // Copies, because the calls below move or remove the bags while their ids are still
        // needed.
        const auto current = bags().currentLootBox, waiting = bags().temporaryLootBox;
        const auto open = [&](const std::optional<LootBox>& bag, auto openIt) {
            // Opening counts as the end of a bag only when it succeeded; otherwise the bag must
            // still be found later.
            if (bag && Pay(bag->id, openIt)) endedBags.Add(bag->id);
        };
        switch (Draw(6)) {
            case 0:
                return open(waiting, OpenTemporaryBox);
            case 1:
                return open(current, OpenCurrentBox);
            case 2:
                // Noted under the conditions that dismantling needs: a current bag and a dismantle
                // left. Otherwise the waiting bag stays, and calling it ended would be wrong.
                if (waiting && bags().currentLootBox && bags().GetDismantlesLeft() > 0)
                    endedBags.Add(waiting->id);
                return DismantleTemporaryBox();
            case 3:
                if (waiting) endedBags.Add(waiting->id);
                return DiscardTemporaryLootBox();
            default:
                if (!current) AssignTemporaryLootBox();
        }
    }

    // What the store gives away or sells once counts once, whichever device takes it.
    void Shop() {
        StoreManager::UpdateStoreOffers({.level = 5}, StoreManager::Clocks::Now());
        // Goes through a copy, as taking an offer can renew the list.
        for (const StoreManager::StoreOffer& offer : std::vector(Record<StoreInfo>().currentStoreOffers)) {
            if (!offer.isLimited() || Draw(4) > 0) continue;
            // The name of the next taking is the same on both devices, so two takings of one gift
            // share one entry in the books, while a later taking has its own.
            if (offer.offerType != StoreManager::OfferType::FreeBox)
                Pay(offer.nextTaking(), [&] { return StoreManager::TakeOffer(offer).has_value(); });
            else if (const auto bag = StoreManager::TakeFreeBox(offer))
                wonBags.Add(bag->id);
        }
    }

    // What both devices have done for a goal of the day adds up, and it pays once.
    void WorkOnGoals() {
        MissionManager::RefreshDailyGoals();
        if (Draw(2)) {
            // Steps are noted before the win is reported, since the win may complete the goal and
            // a completed one takes no more.
            for (const DailyGoal& goal : goals())
                if (goal.type == "Career Wins" && !goal.isCompleted) goalSteps.Add(NameOf(goal));
            return MissionManager::OnWinCareerRace();
        }
        for (const DailyGoal& goal : std::vector(goals()))
            if (goal.isCompleted && !goal.hasClaimedReward)
                Pay(NameOf(goal), [&] { return MissionManager::ClaimReward(goal.key()).has_value(); });
    }
    static std::string NameOf(const DailyGoal& goal) {
        // The day on which a goal ends is part of the name, so the same goal on another day is
        // another one.
        return goal.id + MissionManager::GetUniversalDailyGoalExpireTime(goal.receivedTime).ToText(" dd");
    }

    // He gets better with time, now on one device and now on the other.
    void Ride(int number) {
        const std::string board = Draw(2) ? "zone1-01" : "zone1-02";
        // One second less for each 250 steps, and up to five more by chance: 80 to 85 at the
        // beginning, 60 to 65 at step 5000. Whole seconds let the times be compared exactly later.
        const int time = 80 - number / 250 + Draw(6);
        const Replay run = MakeRun(time, board);
        const float before = BestTime(board);
        Highscores::KeepPossible(board, [](const Replay&) { return true; });
        Highscores::AddHighscore({.highscore = {{static_cast<float>(time)}, board}}, &run);
        EXPECT_LE(BestTime(board), before) << board;  // whoever rode it
        times.Add({board, time});
    }
    static float BestTime(const std::string& board) {
        const auto score = Highscores::LoadLocalHighscore(board);
        // Stands for no time at all; it is slower than any run here, so comparisons need no
        // special case.
        return score.isResolved() ? score.value().highscore.time : 1000;
    }
    // No server takes a run from the device that has ridden it.
    void CheckRuns() {
        Utils::FileUtil::FinishSaves();
        for (const std::string board : boards) {
            const auto run = Highscores::LoadLocalRun(application->helper(), board);
            const float time = Await(run).isResolved() ? run.value()->header.finishTime : 1000;
            // The first look at a board only notes its time. From then on it may improve but not
            // get worse, unless the folder and its memory were put back together.
            auto& known = device->memory.runs.try_emplace(board, time).first->second;
            EXPECT_LE(time, known) << board;
            known = time;
        }
    }
    // Sends the times that the server does not know, and offers those that it may have lost.
    void SendTimes() {
        const auto isUnsent = [](const char* board) { return Highscores::HasUnsyncedScore(board); };
        // At least 20 seconds pass even if nothing seems unsent. The limit of 1000 ends the wait
        // when a time never gets through, and CheckTimes then reports it.
        for (int i = 0; i < 20 || (i < 1000 && std::ranges::any_of(boards, isUnsent)); ++i) PassSecond();
    }
    void CheckTimes() {
        for (const char* board : boards) {
            EXPECT_FALSE(Highscores::HasUnsyncedScore(board));
            const auto found = server.Read([&](BackEnd::Database& database) {
                return BackEnd::Board(database, board).FindTime(player.userId);
            });
            // Pairs are sorted by board and then by time, so this finds the fastest time that was
            // surely saved on the board.
            const auto best = times.kept.lower_bound({board, 0});
            if (best == times.kept.end() || best->first != board) continue;
            EXPECT_LE(found.value_or(1000), best->second);
            // The server may know a better time from a run that was killed, but never one that
            // nobody rode.
            EXPECT_TRUE(times.all.contains({board, static_cast<int>(found.value_or(0))}));
        }
    }

    // Things that are in records alone.
    void ChangeRecords(int number) {
        // The step's number makes each name new, so an entry that appears twice or is missing can
        // be told from the others.
        const std::string name = std::to_string(number);
        switch (Draw(7)) {
            case 0:
                Record<Missions>().completedTrackChallenges.push_back(name);
                return challenges.Add(name);
            case 1:
                Record<RaceEvents>().claimedEventPrizes[number] = {.rank = number};
                return claims.Add(number);
            case 2:
                return WorkOnGoals();
            case 3:
                // Nation, volume and bike have no entry in the books: either device's choice may
                // win, and only the comparison at the end asks that both show the same one.
                Record<Profile>().nationKey = Draw(2) ? "SE" : "NO";
                return;
            case 4:
                Record<Settings>().audioRaceMusicVolume = static_cast<float>(Draw(100)) / 100;
                return;
            case 5:
                Record<Equipment>().bike.bikePartsIds[BikePartType::Engine] = "engine" + name;
                return;
            default:
                // The sides and the track of a match belong together.
                if (Draw(3) == 0) return Versus::ClearChallenge();
                // All names come from one number, so CheckRecords notices when halves of two
                // matches have been mixed.
                Versus::SetChallenge({.challenge = Challenge{.id = "my" + name},
                                      .opponentChallenge = Challenge{.id = "their" + name},
                                      .levelId = Draw(2) ? "track" : "other track",
                                      .opponentUsername = name});
        }
    }
    void CheckRecords() const {
        const Missions& missions = Record<Missions>();
        const std::set<std::string> completed(missions.completedTrackChallenges.begin(),
                                              missions.completedTrackChallenges.end());
        // The set drops doubles, so equal sizes mean that no challenge was entered twice.
        EXPECT_EQ(completed.size(), missions.completedTrackChallenges.size());
        for (const std::string& id : challenges.kept) EXPECT_TRUE(completed.contains(id)) << id;
        for (const int id : claims.kept) EXPECT_TRUE(Record<RaceEvents>().HasClaimedPrizes(id)) << id;
        for (const DailyGoal& goal : goals())
            if (goal.type == "Career Wins") {
                const int steps = static_cast<int>(goalSteps.kept.count(NameOf(goal)));
                // Progress stops at the amount of the goal, so more steps than that are not asked
                // for. With 5 kept steps and an amount of 3, 3 is enough.
                EXPECT_GE(goal.stored, static_cast<float>(std::min(steps, goal.amount))) << NameOf(goal);
            }
        for (size_t i = 0; i < std::size(fields); ++i) {
            EXPECT_GE(stats().*fields[i], static_cast<int64_t>(counted.kept.count(i))) << i;
            EXPECT_LE(stats().*fields[i], static_cast<int64_t>(counted.all.count(i))) << i;
        }
        if (const Versus& match = Record<Versus>(); !match.currentChallengeId.empty()) {
            EXPECT_EQ(match.currentChallengeId, "my" + match.currentOpponentUsername);
            EXPECT_EQ(match.currentOpponentChallengeId, "their" + match.currentOpponentUsername);
            EXPECT_FALSE(match.currentLevelId.empty());
        }
        std::set<std::string> here;
        for (const auto* bag : {&bags().currentLootBox, &bags().temporaryLootBox})
            if (*bag) here.insert((*bag)->id);
        for (const auto& bag : bags().furtherLootBoxes) here.insert(bag.id);
        for (const std::string& id : wonBags.kept)
            EXPECT_TRUE(here.contains(id) || endedBags.all.contains(id)) << id;
        for (const std::string& id : endedBags.kept) EXPECT_FALSE(here.contains(id)) << id;
    }

    // Every version of a track has a number, which its seed tells, and knows the one that it was made from.
    void DrawTrack() {
        auto known = drafts().manifest();
        std::erase_if(known, [](const auto& draft) { return draft->isDeleted; });
        const bool isNew = known.size() < 3;
        const auto draft =
            isNew ? DraftMeta::New() : known[static_cast<size_t>(Draw(static_cast<int>(known.size())))];
        // 0 means made from nothing. The vector begins with one entry, so the first real version
        // is 1. A new track gives version 1 with parent 0, and its first edit version 2 with
        // parent 1.
        const int before = isNew ? 0 : SeedOf(draft);
        // A track that could not be loaded has no known origin, so nothing is built on it.
        if (before < 0) return;
        LevelData level;
        level.seed = static_cast<int>(versions.size());
        versions.push_back(before);
        if (isNew) draft->name = "Track";
        draft->modified = Now().ToLocal();
        const auto saved = drafts().Save(draft, level);
        if (Draw(2) == 0) return;  // the game may end before it is saved
        Await(saved);
        keptVersions.insert(level.seed);
    }
    int SeedOf(const DraftManager::Draft& draft) {
        const auto level = drafts().Load(draft);
        return Await(level).isResolved() ? level.value().seed : -1;
    }
    // Sends what the server does not know, and gives the versions of all tracks.
    std::multiset<int> CompareTracks() {
        const auto isUnsent = [](const auto& draft) {
            return draft->isDeleted || draft->hasUnsentEdits || !draft->isUploaded;
        };
        std::multiset<int> seeds;
        // Ends after 1000 seconds at the latest, so a track that never gets through shows up in
        // the comparison and does not hang the test.
        for (int i = 0; i < 1000 && std::ranges::any_of(drafts().manifest(), isUnsent); ++i) PassSecond();
        const auto manifest = DraftManager::GetManifest(application->helper());
        for (const auto& draft : Await(manifest).value())
            if (!draft->isDeleted) seeds.insert(SeedOf(draft));
        return seeds;
    }
    int Before(int version) const { return versions[static_cast<size_t>(version)]; }
    // A version is there itself, or in one that was made from it, if that was not deleted. None is there
    // twice, nor beside one that was made from it.
    void CheckTracks(const std::multiset<int>& seeds) const {
        std::set<int> found;
        for (const int newest : seeds) {
            EXPECT_EQ(seeds.count(newest), 1u) << newest;
            // Follows the parents down to 0. If 5 was made from 2 and 2 from 1, a list with 5
            // accounts for all three, and a list with 2 and 5 is wrong.
            for (int version = Before(newest); version > 0; version = Before(version))
                EXPECT_FALSE(seeds.contains(version)) << version << " beside " << newest;
            for (int version = newest; version > 0; version = Before(version)) found.insert(version);
        }
        // Whoever deletes a version gives up those it was made from as well, so they count as
        // accounted for.
        for (int version : deletedVersions)
            for (; version > 0; version = Before(version)) found.insert(version);
        for (const int version : keptVersions) EXPECT_TRUE(found.contains(version)) << version;
    }
    void DeleteTrack() {
        // Works on a copy of the manifest, which deleting changes. Only the first track that can
        // be loaded is deleted.
        for (const auto& draft : DraftManager::Manifest(drafts().manifest())) {
            const int seed = draft->isDeleted ? -1 : SeedOf(draft);
            if (seed < 0) continue;
            drafts().Delete(draft);
            // The deletion is noted as certain just below, so it has to be on the disk by then.
            Utils::FileUtil::FinishSaves();
            device->memory.deletedTracks.insert(seed);
            deletedVersions.insert(seed);
            return;
        }
    }
    /// What the device at hand shows of some tracks. Those that it has deleted stay away; the other one keeps
    /// what it has of them.
    std::multiset<int> WithoutDeleted(std::multiset<int> seeds) const {
        for (const Device& each : devices)
            for (int seed : each.memory.deletedTracks)
                for (; seed > 0; seed = Before(seed)) {
                    // The device at hand must not show what it has deleted itself, nor an older
                    // version of it. What only the other one has deleted may be here, and is taken
                    // out so that the lists can be compared.
                    EXPECT_TRUE(!seeds.contains(seed) || &each != device) << seed;
                    seeds.erase(seed);
                }
        return seeds;
    }

    void CheckTotals() {
        for (const auto& [counter, changes] : made) {
            const auto& [name, kind] = counter;
            const Wallet::Currency& item = wallet().items[name];
            const int64_t sum = kind == 0 ? item.earned : kind == 1 ? item.bought : item.spent;
            // What exceeds the kept sum may consist only of bits that were made but not kept. With
            // made 7 and kept 5 the mask leaves bit 2 free: 5 and 7 pass, while 6, where the 1 is
            // missing or counted twice, leaves a bit over and fails.
            EXPECT_EQ((sum - changes.kept) & ~(changes.made - changes.kept), 0) << name << ' ' << kind;
        }
        for (const auto& [zone, track] : wins.kept) EXPECT_TRUE(career().GetTrackProgress(zone, track)->won);
        const Standing now = standing();
        for (const auto number : {&Standing::spent, &Standing::given, &Standing::experience}) {
            // The money from the start was not given through Pay, so both bounds begin with it.
            int64_t least = number == &Standing::given ? startMoney : 0, most = least;
            for (const auto& [name, bounds] : payments) {
                most += bounds.second.*number;
                // Each name counts once, however often it was paid. Those not surely saved raise
                // only the upper bound.
                if (paid.kept.contains(name)) least += bounds.first.*number;
            }
            EXPECT_GE(now.*number, least);
            EXPECT_LE(now.*number, most);
        }
        // Experience is held in the wallet and in a record, which are saved apart and still have
        // to agree.
        EXPECT_EQ(progression().totalXp(), now.experience);
    }

    static void Save() {
        wallet().Save();
        ForEachRecord([]<class T>(const T&) { UserDataManager::Get<T>().Save(); });
    }
    // Saves all for certain.
    void Keep() {
        Save();
        // Only when the files are written may the changes count as certain; the two lines below
        // must not come earlier.
        Utils::FileUtil::FinishSaves();
        for (const auto& [changes, amount] : std::exchange(madeNow, {})) changes->kept += amount;
        ForEachKind([](auto& events) { events.Keep(); });
    }

    // The server's disk has failed. Each device has an answer before, and one before the next start.
    void GoBackToYesterday(int number) {
        server.mood = FrailServer::Mood::Answers;
        // Two rounds: in the first both devices exchange everything with the server before it
        // dies, in the second they meet the older one. The return in the middle ends the second
        // round.
        for (const bool isBefore : {true, false}) {
            for (Device& each : devices) {
                Start(each);
                SynchroniseWallet();
            }
            if (!isBefore) return;
            if (Draw(2)) PlayForNothing(number);
            server.DieAndComeBack(true);
        }
    }
    // The wallet knows nothing of what is lost then.
    void PlayForNothing(int number) {
        server.CatchUp();
        // The copy is made before the playing, so that the server forgets just what follows while
        // the device has it for certain.
        server.SaveDatabase();
        Ride(number + 1000);
        DrawTrack();
        ++stats().crashes;
        // The index of crashes, which therefore has to stay the last entry in fields.
        counted.Add(std::size(fields) - 1);
        Keep();
        SendTimes();
        CompareTracks();
        Utils::FileUtil::FinishSaves();
    }

    // --- Backups, copies and a friend's server

    // A device tells all that it has, so nothing is lost with its folder.
    void TellAll(Device& each) {
        server.mood = FrailServer::Mood::Answers;
        server.CatchUp();
        Start(each);
        SynchroniseWallet();
        application->RunFor(0.1);
        SendTimes();
        CompareTracks();
        Utils::FileUtil::FinishSaves();
        // A later disk failure must not take the server back to before this moment, because the
        // folder that also held these things may be gone by then.
        server.SaveDatabase();
    }
    static void Replace(const TemporaryFolder& old, const TemporaryFolder& by) {
        // No program may be using the folder, so Kill comes before each call.
        std::filesystem::remove_all(old.path);
        std::filesystem::copy(by.path, old.path, std::filesystem::copy_options::recursive);
    }
    // Saves the folder of a device, or puts it back to what was saved.
    void UseBackup(Device& each) {
        TellAll(each);
        CheckRuns();
        Kill();
        // The first time there is nothing to put back, so the folder is saved. Later it is saved
        // anew one time in three and otherwise put back, with the memory that belongs to it.
        if (std::filesystem::is_empty(each.backup.path) || Draw(3) == 0) {
            Replace(each.backup, each.folder);
            each.memoryOfBackup = each.memory;
        } else {
            Replace(each.folder, each.backup);
            each.memory = each.memoryOfBackup;
        }
        Start(each);
    }
    // The second device goes on with the folder of the first one.
    void CopyFolder() {
        // The second device's own folder is about to be lost, so the server has to know all of it
        // first.
        TellAll(devices[1]);
        Kill();
        Replace(devices[1].folder, devices[0].folder);
        devices[1].memory = devices[0].memory;
        Start(devices[0]);
    }
    // What he wins while the device talks to the server is told before he plays elsewhere.
    void WinAtHome(Device& each) {
        server.mood = FrailServer::Mood::Answers;
        server.CatchUp();
        Start(each);
        for (int i = 0; i < 5; ++i) {
            // Left under way on purpose: the changes below are made while its answer is still to
            // come, and must not be lost when it arrives.
            wallet().Synchronize();
            ChangeWallet();
            Win();
            Keep();
            SynchroniseWallet();
        }
    }
    // The player takes a device along, and wins at home on the other one. A friend's server has other tracks.
    void PlayElsewhere(Device& each, FrailServer& host, ZarvoNet::Credential account) {
        account.sharedFolder = player.userId;
        WinAtHome(each);
        CheckRuns();
        Start(each, host, account);
        if (Draw(2)) SynchroniseWallet();
        for (int i = 0; i < 60; ++i) {
            const int what = Draw(20);
            if (what < 2)
                DrawTrack();
            else if (what == 2)
                Ride(3000 + i);
            else if (what == 3 && Draw(3) == 0)
                DeleteTrack();
            else
                PassSecond();
        }
        CheckRuns();
        // Meanwhile the other device changes the same wallet at home, so the first one comes back
        // to a state that has moved on.
        WinAtHome(devices[&each == &devices[0] ? 1 : 0]);
        Start(each);
        CheckRuns();
    }

    // The server tells a device of the better time that he has ridden on the other one.
    void RideSlowly(Device& each) {
        Start(each);
        for (const bool isLast : {false, true}) {
            // Number 0 gives 80 to 85 seconds, as slow as on the first evening. After TellAll the
            // better time is known here, and four more slow runs must not replace it.
            for (int i = 0; i < 4; ++i) Ride(0);
            if (!isLast) TellAll(each);
        }
    }

    enum class Evening { Plain, Backup, Copy, Visit, VisitAsStranger, NewAccount };
    void GoOn() {
        Device& each = devices[Draw(2)];
        // The number drawn must match the count of values in Evening.
        switch (static_cast<Evening>(Draw(6))) {
            case Evening::Plain:
                return RideSlowly(each);
            case Evening::Backup:
                return UseBackup(each);
            case Evening::Copy:
                return CopyFolder();
            case Evening::Visit:
                return PlayElsewhere(each, friendsServer,
                                     {.userId = guest.userId, .password = guest.password});
            case Evening::VisitAsStranger:
                return PlayElsewhere(each, friendsServer, {.userId = player.userId});
            case Evening::NewAccount:  // as when his server has another address
                return PlayElsewhere(each, server,
                                     {.userId = newcomer.userId, .password = newcomer.password});
        }
    }

    void Step(int number) {
        // The game's clock may have moved since the last step, and the server has to follow it.
        server.SetTime(Now());
        const int what = Draw(100);
        if (what < 28) {
            ChangeWallet();
        } else if (what < 30) {
            // Twenty steps in a row share one match, so that after a change of device within them
            // the other one can hear of it too: steps 140 to 159 are all match 7.
            WinBag(number / 20);
        } else if (what < 32) {
            UseBag();
        } else if (what < 34) {
            DrawTrack();
        } else if (what < 36) {
            Win();
            Save();
        } else if (what < 58) {
            const auto field = static_cast<size_t>(Draw(std::size(fields)));
            ++(stats().*fields[field]);
            // Noted without saving; it becomes certain only if a Keep comes before the run ends.
            counted.Add(field);
        } else if (what < 62) {
            ChangeRecords(number);
        } else if (what < 63) {
            Shop();
            // Time jumps ahead now and then, so that offers with a waiting time can open again.
            if (Draw(5) == 0) application->clock.Advance(5 * 60 * 60);
        } else if (what < 67) {
            Save();
        } else if (what < 68) {
            Ride(number);
        } else if (what < 82) {
            Draw(5) ? application->RunFrame() : PassSecond();
        } else if (what < 84) {
            // He comes back to the menu.
            UserDataManager::LoadAll(application->helper()).Done([] { UserDataManager::UploadUserData(); });
        } else if (what < 88) {
            wallet().Synchronize();
        } else if (what < 90) {
            Keep();
        } else if (what < 94) {
            // The mood stays until it is drawn again, so many steps may pass without an answer.
            server.mood = static_cast<FrailServer::Mood>(Draw(4));
        } else if (what < 97) {
            server.CatchUp();
        } else {
            Start(devices[Draw(2)]);
        }
    }

    static constexpr int64_t Stats::*fields[] = {&Stats::totalAttempts, &Stats::tracksPlayed,
                                                 &Stats::backflips, &Stats::crashes};

    static constexpr const char* boards[] = {"zone1-01", "zone1-02"};
    static constexpr int64_t startMoney = 100'000;

    template <class Function>
    void ForEachKind(Function function) {
        // Kill and Keep reach the books only through this list. A kind that is missing here would
        // never be kept, and its lower bound would stay empty without any test failing.
        function(wins);
        function(counted);
        function(claims);
        function(times);
        for (auto* events : {&goalSteps, &challenges, &wonBags, &endedBags, &paid}) function(*events);
    }

    // By the name of the item and the kind of change, as drawn in ChangeWallet.
    std::map<std::pair<std::string, int>, Changes> made;
    Events<Track> wins;
    Events<size_t> counted;  // by the field
    Events<int> claims;
    Events<std::pair<std::string, int>> times;  // on boards, in seconds
    Events<std::string> goalSteps, challenges, wonBags, endedBags, paid;
    std::map<std::string, std::pair<Standing, Standing>>
        payments;                  // the least and the most that each changed
    std::vector<int> versions{0};  // from which each one was made
    std::set<int> keptVersions, deletedVersions;
    // In this run of the game.
    std::vector<std::pair<Changes*, int64_t>> madeNow;

    std::mt19937 random;
    Engine::DateTime lastTime = firstEvening;
    // The order of these members matters: the clients sign in through the servers and need them
    // first. The application comes last and so is destroyed first, before the servers that it
    // talks to and the folders that it uses.
    FrailServer server, friendsServer;
    const TestClient player = TestClient(server.operations()).SignIn();
    const TestClient newcomer = TestClient(server.operations()).SignIn();
    const TestClient guest = TestClient(friendsServer.operations()).SignIn();
    std::array<Device, 2> devices;
    Device* device = nullptr;
    std::optional<Engine::Application> application;
};

int Setting(const char* name, int usual) {
    // Text that is no number counts as 0.
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

}  // namespace

// QRUX_SEEDS sets how many evenings are played, QRUX_SEED the first one, and QRUX_STEPS how long they are.
class TwoDevicesEvening : public TwoDevicesTest, public testing::WithParamInterface<int> {};

TEST_P(TwoDevicesEvening, LosesNothingDoublesNothingAndEndsAlike) {
    // Comes before the first draw, so that each parameter is an evening of its own.
    random.seed(static_cast<unsigned>(GetParam()));
    friendsServer.otherTrack = boards[1];
    Start(devices[0]);
    wallet().EarnExperience(0);
    wallet().EarnHard(startMoney);
    Save();
    SynchroniseWallet();
    application->RunFor(0.1);
    // The first device has told of its money by now, so the second can begin with the same wallet.
    Start(devices[1]);
    const int steps = Setting("QRUX_STEPS", 10'000);
    // Stops at the first failure, so that the trouble is not buried under what follows from it.
    for (int i = 1; i <= steps && !HasFailure(); ++i) {
        Step(i);
        // The rarest case is asked first, as 3000 is also a multiple of 1000 and 500. In 10,000
        // steps the server falls back three times, dies plainly seven times, and GoOn is called
        // ten times.
        if (i % 3000 == 0)
            GoBackToYesterday(i);
        else if (i % 1000 == 0)
            server.DieAndComeBack(false);
        else if (i % 500 == 0)
            GoOn();
    }

    server.mood = FrailServer::Mood::Answers;
    server.CatchUp();
    std::array<Counters, 2> counters;
    std::array<std::string, 2> records;
    std::array<std::multiset<int>, 2> drawn;
    // Later rounds overwrite what earlier ones noted, so only the last state of each device is
    // compared.
    for (const size_t i : {0, 1, 0, 1, 0, 1}) {  // each tells, then each hears
        Start(devices[i]);
        server.SetTime(Now());
        SynchroniseWallet();
        LootBoxManager::UpdateBoxes();
        MissionManager::RefreshDailyGoals();
        application->RunFor(0.1);
        SendTimes();
        drawn[i] = WithoutDeleted(CompareTracks());
        counters[i] = TwoDevicesTest::counters();
        records[i] = AllRecords();
    }
    // These look at the second device, which still runs. The comparisons below carry the result
    // over to the first.
    CheckTotals();
    CheckRecords();
    CheckTimes();
    CheckTracks(drawn[0]);
    EXPECT_EQ(drawn[0], drawn[1]);
    EXPECT_EQ(records[0], records[1]);
    EXPECT_TRUE(counters[0] == counters[1]);
}

// The end of the range is not part of it, so without settings just seed 1 is played. The variables
// are read when the program starts and have to be set before.
INSTANTIATE_TEST_SUITE_P(Seeds, TwoDevicesEvening,
                         testing::Range(Setting("QRUX_SEED", 1),
                                        Setting("QRUX_SEED", 1) + Setting("QRUX_SEEDS", 1)));
