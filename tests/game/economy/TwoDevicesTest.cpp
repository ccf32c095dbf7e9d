#include "engine/core/Application.h"
#include "engine/data/Json.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/economy/Catalogues.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Reward.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/foundation/FileUtil.h"
#include "game/levels/DraftManager.h"
#include "server/Form.h"
#include "server/HttpServer.h"
#include "server/Operations.h"
#include "tests/TemporaryFolder.h"
#include "tests/game/economy/SmallTables.h"
#include "tests/server/TestClient.h"

#include <algorithm>
#include <bit>
#include <mutex>
#include <random>
#include <set>

#include <gtest/gtest.h>

using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::LootBoxInfo;
using ZarvoNet::Qrux::UserData::PlayerProgression;
using ZarvoNet::Qrux::UserData::Stats;

namespace {

// The game's server, on bad days.
class FrailServer {
public:
    enum class Mood { Answers, Fails, LosesItsAnswers, IsLate };

    Mood mood{};

    std::string address() const { return "http://127.0.0.1:" + std::to_string(http.port()) + "/"; }
    // What is late arrives after all.
    void CatchUp() {
        for (const auto& request : std::exchange(late, {})) Work(request);
    }
    void DieAndComeBack() {
        const Engine::DateTime now = program->operations.clock.utcNow();
        program.reset();
        program.emplace(folder.path);
        program->operations.clock.DriveByHand(now);
    }
    void SetTime(const Engine::DateTime& now) {
        const std::lock_guard lock(mutex);
        program->operations.clock.DriveByHand(now);
    }

private:
    using Request = BackEnd::HttpServer::Request;

    struct Program {
        explicit Program(const std::filesystem::path& folder)
            : storage(folder / "server.sqlite"), operations(storage, folder, true) {}
        BackEnd::Storage storage;
        BackEnd::Operations operations;
    };

    std::string Work(const Request& request) {
        const auto form = BackEnd::Form::Read(request.contentType, request.body);
        return program->operations.Answer(request.path.substr(1), form->envelope, request.origin + "/",
                                          form->files);
    }
    BackEnd::HttpServer::Response Answer(const Request& request) {
        const std::lock_guard lock(mutex);
        if (mood == Mood::Answers) return {.body = Work(request)};
        if (mood == Mood::LosesItsAnswers) Work(request);
        // Files do not overtake each other: each device sends one after the other.
        if (mood == Mood::IsLate && !request.contentType.starts_with("multipart")) late.push_back(request);
        return {.status = 500};
    }

    const TemporaryFolder folder;
    std::optional<Program> program{folder.path};
    std::vector<Request> late;
    std::mutex mutex;
    const BackEnd::HttpServer http{"127.0.0.1", 0,
                                   [this](const Request& request) { return Answer(request); }};
};

class TwoDevicesTest : public testing::Test {
protected:
    using Counters = std::map<std::string, Wallet::Currency>;

    // Every change of a counter adds a power of two of its own, so that the sum tells which ones it has.
    struct Changes {
        int64_t made = 0;  // by anybody
        int64_t kept = 0;  // by a file, for certain
    };
    struct Device {
        const TemporaryFolder folder;
        Stats keptStats;
    };
    using Track = std::pair<int, int>;

    static Wallet& wallet() { return Engine::Service<Wallet>(); }
    static Stats& stats() { return UserDataManager::Get<Stats>().data; }
    static Career& career() { return UserDataManager::Get<Career>().data; }
    static LootBoxInfo& bags() { return UserDataManager::Get<LootBoxInfo>().data; }
    static DraftManager& drafts() { return Engine::Service<DraftManager>(); }
    static PlayerProgression& progression() { return UserDataManager::Get<PlayerProgression>().data; }
    static Counters counters() {
        Counters all{{"soft", wallet().soft}, {"hard", wallet().hard}};
        for (const auto& [id, item] : wallet().items) all[id] = item;
        return all;
    }

    Engine::DateTime Now() const {
        return application ? application->clock.utcNow() : Engine::DateTime::FromDate(2026, 6, 1);
    }
    template <class T>
    const Engine::Promise<T>& Await(const Engine::Promise<T>& promise) {
        while (promise.isPending()) application->RunFrame();
        return promise;
    }
    int Draw(int end) { return std::uniform_int_distribution(0, end - 1)(random); }

    // Kills the game that runs, and begins it on a device.
    void Start(Device& next) {
        device = &next;
        madeNow.clear();
        wonNow.clear();
        openedNow.clear();
        const Engine::DateTime later = Now() + Engine::TimeSpan::Seconds(3);
        application.reset();
        application.emplace(Engine::Application::Options{.dataFolder = next.folder.path});
        application->clock.DriveByHand(later);
        auto& settings = Engine::Service<ZarvoNet::GlobalSettings>();
        settings.serverUrl = player.url;
        settings.credential = {.userId = player.userId, .password = player.password};
        EXPECT_EQ(LoadTables(Catalogues::Load), "");
        const std::vector loads{UserDataManager::LoadAll(application->helper()),
                                Wallet::Load(application->helper())};
        const auto loaded = Engine::AllSettled(loads);
        Await(loaded);
        UserDataManager::UploadUserData();
        drafts();
        CheckWhatWasKept(next);
    }

    static void CheckWhatWasKept(const Device& device) {
        for (const auto field : fields) EXPECT_TRUE(stats().*field != 0 || device.keptStats.*field == 0);
    }

    void SynchroniseWallet() {
        const auto synchronised = wallet().Synchronize();
        Await(synchronised);
        Utils::FileUtil::FinishSaves();
    }

    void ChangeWallet() {
        const int kind = Draw(3), item = Draw(30);
        const std::string name = "item" + std::to_string(item);
        Changes& changes = made[{name, kind}];
        constexpr int64_t last = int64_t{1} << 46;
        const int64_t next = std::bit_floor(static_cast<uint64_t>(changes.made)) * 2;
        const int64_t amount = std::max<int64_t>(next, 1);
        if (amount > last) return;
        changes.made += amount;
        madeNow.emplace_back(&changes, amount);
        const std::function<void()> change[] = {[&] { wallet().EarnItems(name, amount); },
                                                [&] {
                                                    wallet().BuyItems(name, {Draw(20), 0}, amount);
                                                },
                                                [&] { wallet().SpendItems(name, amount); }};
        if (kind == 2 && !wallet().items.contains(name)) wallet().EarnItems(name, 0);
        change[kind]();
    }

    // Each track pays once, whichever device wins it.
    void Win() {
        const Track track{1 + Draw(Career::lastZone), Draw(Career::tracksPerZone)};
        const bool isFirst = !career().GetTrackProgress(track.first, track.second)->won;
        career().UpdateProgress(track.second, track.first, Draw(3), true);
        wonNow.push_back(track);
        wins.insert(track);
        if (isFirst)
            wallet().Once("track" + std::to_string(track.first * 100 + track.second), [] {
                wallet().EarnExperience(prize);
                progression().AddXp(prize);
            });
    }

    // Each match brings one bag, of which both devices may hear, and it pays for one opening.
    static void WinBag(int match) {
        auto bag = *LootBoxManager::ReceiveNewSpecificLootBox("bag_common_t1");
        bag.id = "match" + std::to_string(match);
        if (!bags().IsGone(bag)) LootBoxManager::ReceiveTemporaryLootBox(bag);
    }
    void OpenBag() {
        LootBoxManager::UpdateBoxes();
        const auto bag = bags().temporaryLootBox;
        if (!bag || !LootBoxManager::OpenTemporaryBox()) return;
        opened[bag->id] = {bag->instantOpenCost, bag->GetReward()->xp};
        openedNow.push_back(bag->id);
    }

    // Every version of a track has a number, which its seed tells, and knows the one that it was made from.
    void DrawTrack() {
        const auto known = drafts().manifest();
        const bool isNew = known.size() < 3;
        const auto draft =
            isNew ? DraftMeta::New() : known[static_cast<size_t>(Draw(static_cast<int>(known.size())))];
        const int before = isNew ? 0 : SeedOf(draft);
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
        const auto isUnsent = [](const auto& draft) { return draft->hasUnsentEdits || !draft->isUploaded; };
        for (int i = 0; i < 1000 && std::ranges::any_of(drafts().manifest(), isUnsent); ++i) {
            application->clock.Advance(1);
            application->RunFrame();
        }
        std::multiset<int> seeds;
        const auto manifest = DraftManager::GetManifest(application->helper());
        for (const auto& draft : Await(manifest).value()) seeds.insert(SeedOf(draft));
        return seeds;
    }
    // A version is there itself, or in one that was made from it. None is there twice.
    void CheckTracks(const std::multiset<int>& seeds) const {
        std::set<int> found;
        for (int version : seeds) {
            EXPECT_EQ(seeds.count(version), 1u) << version;
            for (; version > 0; version = versions[static_cast<size_t>(version)]) found.insert(version);
        }
        for (const int version : keptVersions) EXPECT_TRUE(found.contains(version)) << version;
    }

    void CheckTotals() {
        for (const auto& [counter, changes] : made) {
            const auto& [name, kind] = counter;
            const Wallet::Currency& item = wallet().items[name];
            const int64_t sum = kind == 0 ? item.earned : kind == 1 ? item.bought : item.spent;
            EXPECT_EQ((sum - changes.kept) & ~(changes.made - changes.kept), 0) << name << ' ' << kind;
        }
        for (const auto& [zone, track] : keptWins) EXPECT_TRUE(career().GetTrackProgress(zone, track)->won);
        int64_t leastXp = prize * static_cast<int64_t>(keptWins.size()), leastCost = 0;
        int64_t mostXp = prize * static_cast<int64_t>(wins.size()), mostCost = 0;
        for (const auto& [id, bag] : opened) {
            mostCost += bag.first;
            mostXp += bag.second;
            if (!keptOpened.contains(id)) continue;
            leastCost += bag.first;
            leastXp += bag.second;
        }
        EXPECT_GE(wallet().hard.spent, leastCost);
        EXPECT_LE(wallet().hard.spent, mostCost);
        const int64_t experience = wallet().NumItems(Wallet::experienceItem);
        EXPECT_GE(experience, leastXp);
        EXPECT_LE(experience, mostXp);
        EXPECT_EQ(progression().totalXp(), experience);
    }

    static void Save() {
        wallet().Save();
        UserDataManager::Get<Stats>().Save();
        UserDataManager::Get<Career>().Save();
        UserDataManager::Get<PlayerProgression>().Save();
    }

    void Step(int number) {
        server.SetTime(Now());
        const int what = Draw(100);
        if (what < 28) {
            ChangeWallet();
        } else if (what < 30) {
            WinBag(number / 20);
        } else if (what < 32) {
            OpenBag();
        } else if (what < 34) {
            DrawTrack();
        } else if (what < 36) {
            Win();
            Save();
        } else if (what < 60) {
            stats().*fields[Draw(std::size(fields))] = number;
        } else if (what < 67) {
            Save();
        } else if (what < 82) {
            application->RunFrame();
        } else if (what < 88) {
            wallet().Synchronize();
        } else if (what < 90) {
            Save();
            Utils::FileUtil::FinishSaves();
            for (const auto& [changes, amount] : std::exchange(madeNow, {})) changes->kept += amount;
            keptWins.insert(wonNow.begin(), wonNow.end());
            keptOpened.insert(openedNow.begin(), openedNow.end());
            device->keptStats = stats();
        } else if (what < 94) {
            server.mood = static_cast<FrailServer::Mood>(Draw(4));
        } else if (what < 97) {
            server.CatchUp();
        } else {
            Start(devices[Draw(2)]);
        }
    }

    static constexpr int64_t Stats::*fields[] = {&Stats::totalAttempts, &Stats::tracksPlayed,
                                                 &Stats::backflips, &Stats::crashes};

    static constexpr int prize = 7;

    std::map<std::pair<std::string, int>, Changes> made;
    std::set<Track> wins, keptWins;
    std::map<std::string, std::pair<int, int>> opened;  // what a bag costs, and its experience
    std::set<std::string> keptOpened;
    std::vector<int> versions{0};  // from which each one was made
    std::set<int> keptVersions;
    // In this run of the game.
    std::vector<std::pair<Changes*, int64_t>> madeNow;
    std::vector<Track> wonNow;
    std::vector<std::string> openedNow;

    std::mt19937 random{1};
    FrailServer server;
    const TestClient player = TestClient(server.address()).SignIn();
    std::array<Device, 2> devices;
    Device* device = nullptr;
    std::optional<Engine::Application> application;
};

}  // namespace

TEST_F(TwoDevicesTest, LoseNothingDoubleNothingAndEndAlike) {
    Start(devices[0]);
    wallet().EarnExperience(0);
    wallet().EarnHard(100'000);
    SynchroniseWallet();
    Start(devices[1]);
    for (int i = 1; i <= 10'000 && !HasFailure(); ++i) {
        Step(i);
        if (i % 1000 == 0) server.DieAndComeBack();
    }

    server.mood = FrailServer::Mood::Answers;
    server.CatchUp();
    std::array<Counters, 2> counted;
    std::array<std::string, 2> won;
    std::array<std::multiset<int>, 2> drawn;
    std::array<std::array<int64_t, std::size(fields)>, 2> told;
    for (const size_t i : {0, 1, 0, 1}) {  // each tells, then each hears
        Start(devices[i]);
        server.SetTime(Now());
        SynchroniseWallet();
        application->RunFor(0.1);
        drawn[i] = CompareTracks();
        counted[i] = counters();
        won[i] = Engine::Json::Write(career(), Engine::Json::Dialect::Wire);
        for (size_t field = 0; field < std::size(fields); ++field) told[i][field] = stats().*fields[field];
    }
    for (const Device& one : devices) CheckWhatWasKept(one);
    CheckTotals();
    CheckTracks(drawn[0]);
    EXPECT_EQ(drawn[0], drawn[1]);
    EXPECT_EQ(won[0], won[1]);
    EXPECT_TRUE(counted[0] == counted[1]);
    EXPECT_EQ(told[0], told[1]);
}
