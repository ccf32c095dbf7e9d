#pragma once

#include "engine/data/Service.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "game/backend/api/Services.h"

#include <string>
#include <string_view>
#include <vector>

struct RaceEvent;

/// Reports to the server how the game is used: events, each with a name and parameters, and properties of the
/// player. It also fetches the values of RemoteConfigurableObject.
///
/// Nothing is reported, nor kept for later, before the player has accepted the terms and EnableAnalytics has
/// been called. No report may hold a name or a password.
class Analytics : public Engine::Component {
public:
    static void EnableAnalytics();
    static bool isAnalyticsInitialized() { return Engine::FindService<Analytics>(); }

    /// What the reports say of the player.
    struct Player {
        int level = 1;
        int64_t softCurrency = 0;
        int completedCareerTracks = 0;
        // What the parts of his bike add up to.
        int speed = 0;
        int acceleration = 0;
        int traction = 0;
        int weight = 0;
        int handling = 0;
    };
    /// Whoever keeps all that tells it, by a line in his .cpp:
    ///
    ///     [[maybe_unused]] static const bool isDescribed = Analytics::DescribePlayerBy(DescribePlayer);
    static bool DescribePlayerBy(Player (*describe)());

    static void SetUserProperty(std::string_view key, const std::string& value);
    /// Reports what the player has reached so far, in the next frame.
    static void UpdateAllUserProperties();

    void OnCreate() override;
    void OnFrame() override;
    void OnPause(bool isPaused) override;

    // --- Start, tutorials, menus

    /// A stage of the start, with what went wrong in it.
    static void StartupEvent(std::string_view action, std::string_view error = {});
    static void OnboardingEvent(std::string_view action);
    static void TutorialBegin() { EventWithoutParameters("tutorial_begin"); }
    static void TutorialComplete() { EventWithoutParameters("tutorial_complete"); }
    static void TutorialStepComplete(int step);
    static void EventWithoutParameters(std::string_view name);
    static void EventOnClick(std::string_view screen, std::string_view button);
    static void InventoryEquipItem(std::string_view itemId);
    // The index is the goal's place in the day's list.
    static void DailyGoalClaimed(std::string_view type, int amount, int index);
    static void DailyGoalComplete(std::string_view type, int amount, int index);

    // --- Account

    /// The name itself is not reported.
    static void CreateAccountEvent(std::string_view action, int retry, bool didTypeUsername,
                                   bool isUsernameValid, std::string_view error = {});
    static void Login(std::string_view action, bool success, std::string_view method = {},
                      std::string_view error = {});
    static void SelectNationAndRegion(std::string_view nationId, std::string_view regionId = {});

    // --- Career. Zones and tracks count from 1.

    struct CareerTrack {
        std::string id;
        int zone = -1;
        int number = -1;
        int bestPlacement = -1;  ///< the player's, from 0; -1 for none
        bool isBeaten = false;
    };
    /// "restart", "crash", "exit_race" or "finish_race", with the race time in seconds.
    static void CareerTrackEvent(std::string_view name, const CareerTrack& track, int placement, float time);
    static void CareerCompleteChallenge(std::string_view challengeId);
    static void CareerInspectTrack(std::string_view trackId, int zone, int trackNumber);
    static void CareerStartTrack(std::string_view trackId, int zone, int trackNumber);
    static void CareerMenu(int zone);
    static void CareerClickUnlockZone(int zone, bool meetsRequirements);

    // --- Gear bags. A type is the name of a rarity.

    static void FreeLootBox(std::string_view rewardKey, std::string_view type, int tier);
    static void ReceiveLootBox(std::string_view type, int tier, int trophies);
    static void LootBoxOpen(int64_t cost, int64_t secondsLeft, int64_t secondsWaited, std::string_view type);
    /// The other one is the bag that it speeds up.
    static void LootBoxDismantle(std::string_view type, std::string_view otherType);
    static void LootBoxDiscard(std::string_view type);

    // --- Versus

    struct VersusSearch {
        double seconds = 0;
        int trophyDifference = 0;
        int requests = 0;
    };
    struct VersusResult {
        int raceCount = 0;
        bool isBot = false;
        int trophies = 0;
        int playerRank = 0;
        int trophyDifference = 0;
        int rankChange = 0;
        int trophiesAdded = 0;
        std::string rewardRarity;
    };
    static void VersusStartRace(int raceCount, int trophies, int playerRank);
    static void VersusStartRaceHuman(int raceCount, int trophies, int playerRank, const VersusSearch& search);
    static void VersusStartRaceBot(int raceCount, int trophies, int playerRank, const VersusSearch& search);
    static void VersusStartRaceOnboarding(int raceCount, int trophies, int playerRank);
    static void VersusStartRaceCancel(int requests, double matchMakingTime);
    static void VersusStartRaceFailed(bool isBot);
    static void VersusRejoinRace() { EventWithoutParameters("versus_rejoin_race"); }
    static void VersusExitRaceEarly(int raceCount, bool isBot, int trophies, int playerRank, float time,
                                    int currentPlacement, float bikeTier, std::string_view trackId);
    static void VersusFinishRace(const VersusResult& result);
    static void VersusFinishRaceMainMenu(const VersusResult& result);
    static void VersusForfeitRace(bool isBot);

    // --- Economy

    enum class CurrencyType { hard_currency, soft_currency, zero_currency, combination_currency };
    BOOST_DESCRIBE_NESTED_ENUM(CurrencyType, hard_currency, soft_currency, zero_currency,
                               combination_currency)

    static void EventPlayerPurchase(CurrencyType currency, double amount, std::string_view purchaseId,
                                    std::string_view source, int64_t balanceBeforePurchase);
    static void EventPlayerEarnings(CurrencyType currency, int64_t amount, int64_t newBalance,
                                    std::string_view source);
    static void EventReceivedItem(std::string_view itemId, int64_t amount, std::string_view source);
    struct StorePurchase {
        std::string productId;
        bool isForHardCurrency = false;
        int price = 0;
        // The week of the store's cycle, by the player's clock and by the server's.
        int localWeek = 0;
        int serverWeek = 0;
    };
    static void PurchaseForGameCurrency(const StorePurchase& purchase, std::string_view purchasedFrom);

    // --- Races and race events

    enum class RaceType { career_race, versus_race, event_race };
    BOOST_DESCRIBE_NESTED_ENUM(RaceType, career_race, versus_race, event_race)
    enum class EndReasonType { restart, finished };
    BOOST_DESCRIBE_NESTED_ENUM(EndReasonType, restart, finished)

    struct RaceEnd {
        EndReasonType endReason{};
        double raceDuration = 0;  ///< seconds, as the next time
        double initialWaitTime = 0;
        int crashes = 0;
        int placement = 0;
        int trophiesDelta = 0;
        int trophiesAfterChange = 0;
        int bikeStats = 0;
        std::string gearSpec;
    };
    /// Places on the boards of an event.
    struct Ranks {
        int64_t global = 0;
        int64_t national = 0;
        int64_t regional = 0;
    };
    static void EventRaceStarted(std::string_view raceId, bool isBot, RaceType raceType);
    static void EventRaceEnded(std::string_view raceId, bool isBot, RaceType raceType, const RaceEnd& end);
    static void EventTracksMenu(const RaceEvent& raceEvent);
    static void EventStartRace(const RaceEvent& raceEvent, int trackIndex);
    static void EventExitToMenu(const RaceEvent& raceEvent, int trackIndex, int numberOfRestartsThisSession);
    static void EventFinishRace(const RaceEvent& raceEvent, std::string_view levelId, bool didWin,
                                bool didImproveTime, const Ranks& ranks);
    static void EventTrackLeaderboard(const RaceEvent& raceEvent, int trackIndex, const Ranks& ranks);
    static void EventOverallLeaderboard(const RaceEvent& raceEvent, const Ranks& ranks);

private:
    using ReportEvents = ZarvoNet::API::Qrux::ReportEvents;

    /// A value with its name, as JSON.
    struct Parameter;
    static void Report(std::string_view name, const std::vector<Parameter>& parameters);
    /// Adds how much the player has raced so far.
    static std::vector<Parameter> WithProgress(std::vector<Parameter> parameters);
    static void ReportVersusStart(std::string_view name, int raceCount, int trophies, int playerRank,
                                  const VersusSearch& search);
    static void ReportVersusFinish(std::string_view name, const VersusResult& result);

    void ReportUserProperties();
    Engine::Promise<> SendEvents();
    Engine::Promise<> FetchRemoteConfig();

    ReportEvents::Request waiting;  ///< what the server has not confirmed
    int64_t lastNumber = 0;
    double nextSending = 0;  ///< on Clock::unscaledTime
    bool hasNewProperties = false;

    bool hasDownloadedRemoteConfig = false;
    double nextFetch = 0;  ///< likewise
};
