#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/economy/Wallet.h"
#include "game/foundation/FileUtil.h"
#include "server/Form.h"
#include "server/HttpServer.h"
#include "server/Operations.h"
#include "tests/TemporaryFolder.h"
#include "tests/server/TestClient.h"

#include <mutex>
#include <random>

#include <gtest/gtest.h>

using ZarvoNet::Qrux::Wallet;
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
        program.reset();
        program.emplace(folder.path);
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
        return program->operations.Answer(request.path.substr(1), form->envelope, "", {});
    }
    BackEnd::HttpServer::Response Answer(const Request& request) {
        const std::lock_guard lock(mutex);
        if (mood == Mood::Answers) return {.body = Work(request)};
        if (mood == Mood::LosesItsAnswers) Work(request);
        if (mood == Mood::IsLate) late.push_back(request);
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

    struct Device {
        const TemporaryFolder folder;
        // What its files are known to hold.
        Counters keptCounters;
        Stats keptStats;
    };

    static Wallet& wallet() { return Engine::Service<Wallet>(); }
    static Stats& stats() { return UserDataManager::Get<Stats>().data; }
    static Counters counters() {
        Counters all{{"soft", wallet().soft}, {"hard", wallet().hard}};
        for (const auto& [id, item] : wallet().items) all[id] = item;
        return all;
    }

    int Draw(int end) { return std::uniform_int_distribution(0, end - 1)(random); }

    // Kills the game that runs, and begins it on a device.
    void Start(Device& next) {
        device = &next;
        application.reset();
        application.emplace(Engine::Application::Options{.dataFolder = next.folder.path});
        auto& settings = Engine::Service<ZarvoNet::GlobalSettings>();
        settings.serverUrl = player.url;
        settings.credential = {.userId = player.userId, .password = player.password};
        const std::vector loads{UserDataManager::LoadAll(application->helper()),
                                Wallet::Load(application->helper())};
        const auto loaded = Engine::AllSettled(loads);
        while (loaded.isPending()) application->RunFrame();
        UserDataManager::UploadUserData();
        CheckWhatWasKept(next);
    }

    static void CheckWhatWasKept(const Device& device) {
        const Counters all = counters();
        for (const auto& [id, kept] : device.keptCounters) {
            const auto found = all.find(id);
            ASSERT_NE(found, all.end()) << id;
            EXPECT_GE(found->second.earned, kept.earned) << id;
            EXPECT_GE(found->second.spent, kept.spent) << id;
            EXPECT_GE(found->second.bought, kept.bought) << id;
        }
        for (const auto field : fields) EXPECT_TRUE(stats().*field != 0 || device.keptStats.*field == 0);
    }

    void ChangeWallet() {
        const std::string item = "item" + std::to_string(Draw(30));
        const std::function<void()> changes[] = {
            [&] { wallet().EarnSoft(Draw(100)); }, [&] { wallet().SpendSoft(Draw(50)); },
            [&] { wallet().BuyHard(Draw(10)); },   [&] { wallet().EarnItems(item, 1); },
            [&] { wallet().SpendItems(item, 1); }, [&] { wallet().BuyItems(item, {Draw(20), 0}, 1); }};
        changes[Draw(std::size(changes))]();
    }

    static void Save() {
        wallet().Save();
        UserDataManager::Get<Stats>().Save();
    }

    void Step(int number) {
        const int what = Draw(100);
        if (what < 40) {
            ChangeWallet();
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
            device->keptCounters = counters();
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

    std::mt19937 random{1};
    FrailServer server;
    const TestClient player = TestClient(server.address()).SignIn();
    std::array<Device, 2> devices;
    Device* device = nullptr;
    std::optional<Engine::Application> application;
};

}  // namespace

TEST_F(TwoDevicesTest, LoseNothingThatWasKeptAndEndAlike) {
    Start(devices[0]);
    for (int i = 1; i <= 10'000 && !HasFailure(); ++i) {
        Step(i);
        if (i % 1000 == 0) server.DieAndComeBack();
    }

    server.mood = FrailServer::Mood::Answers;
    server.CatchUp();
    std::array<Counters, 2> counted;
    std::array<std::array<int64_t, std::size(fields)>, 2> told;
    for (const size_t i : {0, 1, 0, 1}) {  // each tells, then each hears
        Start(devices[i]);
        const auto synchronised = wallet().Synchronize();
        while (synchronised.isPending()) application->RunFrame();
        application->RunFor(0.1);
        counted[i] = counters();
        for (size_t field = 0; field < std::size(fields); ++field) told[i][field] = stats().*fields[field];
    }
    for (const Device& one : devices) CheckWhatWasKept(one);
    EXPECT_TRUE(counted[0] == counted[1]);
    EXPECT_EQ(told[0], told[1]);
}
