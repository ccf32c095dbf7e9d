/*
 * Collects what the player does as named events and sends them to the server in batches. The
 * public methods turn their arguments into Parameters and hand them to Report, which numbers the
 * event and puts it at the end of the queue. OnFrame calls SendEvents when it is time, and events
 * leave the queue once a request has succeeded or when the queue is full. OnFrame also fetches the
 * remote configuration and reports the user properties after they were marked as changed. Report
 * drops events while isAnalyticsInitialized does not hold.
 */
#include "game/services/Analytics.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Unicode.h"
#include "game/backend/GamePaths.h"
#include "game/backend/RaceEvent.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/foundation/Cached.h"
#include "game/foundation/StringExt.h"
#include "game/services/GameABTests.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Stats;

namespace {

// Counted from the moment a request has succeeded, not from when it was sent.
constexpr double sendingInterval = 5;   // seconds, as the next ones
constexpr double intervalOffline = 60;  // after a failure
constexpr double fetchInterval = 10;    // until the server has answered
constexpr size_t mostEvents = 1000;     // the server takes that many at once; older ones are forgotten
constexpr size_t longestError = 100;    // characters
constexpr const char* levelName = "level_name";

// What FetchRemoteConfig asks Cached for: the values of the server's answer, with a file in the
// cache directory as their place on disk.
struct RemoteValues {
    OrderedMap<std::string, std::string> values;

    static constexpr float cachedDefaultDuration = 3600;
    static Utils::Path cachedPath() { return GamePaths::cacheDir().WithFileName("RemoteConfiguration.json"); }
    // The content is not examined; any is accepted.
    static bool IsCacheValid(const RemoteValues&) { return true; }
    Promise<> OnCacheRefresh(Component& listener) {
        values = (co_await ZarvoNet::API::Qrux::GetRemoteConfiguration::SendRequest(listener)).values;
    }

    ENGINE_DESCRIBE(RemoteValues, (), values)
};

using DescribePlayer = Analytics::Player (*)();
// constinit sets the default before any dynamic initialisation, so a DescribePlayerBy that runs
// while globals are being set up is not overwritten afterwards. Until one is registered, events
// carry the values of a default Player.
constinit DescribePlayer describePlayer = [] { return Analytics::Player(); };

const Stats& stats() {
    return UserDataManager::Get<Stats>().data;
}

std::string DayName(const DateTime& time) {
    return StringExt::ToLower(Utils::TimeUtil::DayOfWeekName(time));
}

}  // namespace

// One name with its value, already written as JSON text. The constructor is implicit, so events
// can list their parameters as pairs in braces although the values differ in type. Report adds the
// commas and the outer braces; a step of 3 becomes "step":3 here.
struct Analytics::Parameter {
    template <class T>
    Parameter(std::string_view name, const T& value)
        : json(ToJson(std::string(name)) + ":" + ToJson(value)) {}

    /// An error, or a name that can be missing.
    static Parameter Optional(std::string_view name, std::string_view text) {
        // The name is still sent, with a default JsonText as its value, so an event has the same
        // names whether or not there was an error.
        if (text.empty()) return {name, JsonText()};
        // Cut by characters and not by bytes, so that none is split in the middle. A text of 250
        // characters leaves its first 100, a shorter one stays whole.
        return {name, ToText(std::u32string_view(ToCharacters(text)).substr(0, longestError))};
    }

    std::string json;

private:
    // The order of the branches matters. A bool becomes 1 or 0 and has to be caught before the
    // last branch. An enum goes round again with its name. What converts to a string_view is
    // copied to a std::string first, so literals and views are written alike. Numbers reach the
    // last branch.
    template <class T>
    static std::string ToJson(const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            return value ? "1" : "0";
        else if constexpr (std::is_enum_v<T>)
            return ToJson(NameOf(value));
        else if constexpr (std::is_convertible_v<T, std::string_view>)
            return Json::Write(std::string(value), Json::Dialect::Wire);
        else
            return Json::Write(value, Json::Dialect::Wire);
    }
};

// --- The front

void Analytics::EnableAnalytics() {
    Service<Analytics>();
}

// Returning a value lets the call stand as the initialiser of a global. The function is called
// anew whenever an event needs the player, and without a test for null, so it must be a real one
// and stay callable.
bool Analytics::DescribePlayerBy(Player (*describe)()) {
    describePlayer = describe;
    return true;
}

// Events are told apart by a running number, and the run sets the numbers of one start apart from
// those of another. The random part helps when two starts fall on the same tick: ticks 500 and
// random 7 give 500-7.
void Analytics::OnCreate() {
    waiting.run = std::to_string(Application::Current().clock.utcNow().ticks) + "-" +
                  std::to_string(Application::Current().random.Int(0, 1 << 30));
}

// User properties are reported before the queue is looked at, so they can go with the same
// request. The times are unscaled, so the intervals do not stretch when the game's time is slowed.
void Analytics::OnFrame() {
    const double now = Application::Current().clock.unscaledTime;
    if (!hasDownloadedRemoteConfig && now >= nextFetch) {
        // Set before the call, because the answer can take many frames and each of them would
        // start another request. When nothing has come back after 10 seconds, the next try begins.
        nextFetch = now + fetchInterval;
        FetchRemoteConfig();
    }
    if (std::exchange(hasNewProperties, false)) ReportUserProperties();
    if (!waiting.events.empty() && now >= nextSending) {
        // The long interval is assumed first, and SendEvents shortens it on success. Sent at 100
        // seconds and answered at 101, the next request may go at 106; without success it waits
        // until 160. It also keeps the following frames from sending the same events again while
        // the request is under way.
        nextSending = now + intervalOffline;
        SendEvents();
    }
}

// Does not ask nextSending, so the events go out even if the last request was only a moment ago.
void Analytics::OnPause(bool isPaused) {
    if (isPaused && !waiting.events.empty()) SendEvents();  // there may be no other frame
}

// Either outcome ends the fetching. A rejection is logged, the built-in values stay, and the flag
// is set all the same, so OnFrame starts no further request.
Promise<> Analytics::FetchRemoteConfig() {
    try {
        const RemoteValues fetched = co_await Cached<RemoteValues>().Get(*this);
        RemoteConfigurableObject::SetValues({fetched.values.begin(), fetched.values.end()});
    } catch (const Rejection& rejection) {
        Log::Warning("The built-in configuration holds: " + rejection.failure.message);
    }
    hasDownloadedRemoteConfig = true;
}

// Needs a queue that is not empty, since its last event is read; both callers test for that. A
// rejection leaves the method at the co_await: the events stay for the next try, and nextSending
// keeps the long interval if OnFrame has set it.
Promise<> Analytics::SendEvents() {
    // Read before waiting, because Report can add events in the meantime. If 3 to 5 are sent and 6
    // arrives, only those up to 5 are erased. Numbers are compared instead of erasing as many as
    // were sent, because a full queue may have dropped its oldest ones by then, and a count would
    // take unsent ones with it.
    const int64_t last = waiting.events.back().number;
    co_await ReportEvents::SendRequest(*this, waiting);
    std::erase_if(waiting.events, [last](const auto& event) { return event.number <= last; });
    nextSending = Application::Current().clock.unscaledTime + sendingInterval;
}

// Writes the parameters as one JSON object and queues the event; a request starts from here only
// when the game is quitting. An event dropped for want of the service is not made up for later.
// Names are not checked for duplicates, so a caller must not list one twice.
void Analytics::Report(std::string_view name, const std::vector<Parameter>& parameters) {
    if (!isAnalyticsInitialized()) return;
    std::string json;
    // The comma goes before each piece except the first, so an empty list ends up as {}.
    for (const Parameter& parameter : parameters) json += (json.empty() ? "" : ",") + parameter.json;
    Analytics& front = Service<Analytics>();
    ReportEvents::Event event{.number = ++front.lastNumber,
                              .time = Utils::TimeUtil::ToServerMillis(Application::Current().clock.utcNow()),
                              .name = std::string(name),
                              .parameters = {"{" + json + "}"}};
    if (Application::Current().isQuitting()) {  // there is no later
        // Sent alone, under the same run and with its own number. The queue is left as it is, and
        // nobody waits for the answer.
        ReportEvents::SendRequest(front, {.run = front.waiting.run, .events = {std::move(event)}});
        return;
    }
    auto& events = front.waiting.events;
    // Each call adds one event, so the test for equality is enough to hold the limit. The number
    // of a dropped event is not given out again.
    if (events.size() == mostEvents) events.erase(events.begin());
    events.push_back(std::move(event));
}

// Shares its event name with ReportUserProperties but carries a single property, and is queued at
// once instead of in the next frame.
void Analytics::SetUserProperty(std::string_view key, const std::string& value) {
    Report("user_properties", {{key, value}});
}

// Only leaves a mark. Several calls before the next frame become one event, and the values are
// read then, not now.
void Analytics::UpdateAllUserProperties() {
    if (isAnalyticsInitialized()) Service<Analytics>().hasNewProperties = true;
}

void Analytics::ReportUserProperties() {
    // Asked once, so that all the player's values belong to the same moment.
    const Player player = describePlayer();
    Report("user_properties", {{"average_fps", stats().averageFps},
                               {"total_crashes", stats().crashes},
                               {"total_race_time", stats().timePlayed},
                               {"total_attempts", stats().totalAttempts},
                               {"current_track_attempts", stats().attemptsOnCurrentLevel},
                               {"player_level", player.level},
                               {"bike_speed", player.speed},
                               {"bike_acceleration", player.acceleration},
                               {"bike_traction", player.traction},
                               {"bike_weight", player.weight},
                               {"bike_handling", player.handling}});
}

// --- Start, tutorials, menus

void Analytics::StartupEvent(std::string_view action, std::string_view error) {
    // An empty error stands for none.
    Report("startup", {{"action", action}, Parameter::Optional("error", error)});
}

void Analytics::OnboardingEvent(std::string_view action) {
    // The version comes from the onboarding test, so the actions of its variants can be told
    // apart.
    Report("onboarding", {{"action", action}, {"version", GameABTests::onboarding.version()}});
}

void Analytics::TutorialStepComplete(int step) {
    Report("tutorial_step_complete", {{"step", step}});
}

// For events whose name says it all; the parameters are sent as {}.
void Analytics::EventWithoutParameters(std::string_view name) {
    Report(name, {});
}

void Analytics::EventOnClick(std::string_view screen, std::string_view button) {
    Report("on_click", {{"screen", screen}, {"button", button}});
}

void Analytics::InventoryEquipItem(std::string_view itemId) {
    Report("inventory_equip_item", {{"item_id", itemId}});
}

// Takes the same parameters as DailyGoalComplete, so only the event name tells claiming from
// completing. amount and index are both int, and swapping them compiles.
void Analytics::DailyGoalClaimed(std::string_view type, int amount, int index) {
    Report("daily_goal_claimed", {{"type", type}, {"amount", amount}, {"index", index}});
}

void Analytics::DailyGoalComplete(std::string_view type, int amount, int index) {
    Report("daily_goal_complete", {{"type", type}, {"amount", amount}, {"index", index}});
}

// --- Account

void Analytics::CreateAccountEvent(std::string_view action, int retry, bool didTypeUsername,
                                   bool isUsernameValid, std::string_view error) {
    // The two flags go out as 1 or 0, as ToJson writes every bool.
    Report("create_account", {{"action", action},
                              {"retry", retry},
                              {"did_type_username", didTypeUsername},
                              {"valid_username", isUsernameValid},
                              Parameter::Optional("error", error)});
}

void Analytics::Login(std::string_view action, bool success, std::string_view method,
                      std::string_view error) {
    // method may be empty as well as error; each then keeps its name in the event.
    Report("login", {{"action", action},
                     {"success", success},
                     Parameter::Optional("method", method),
                     Parameter::Optional("error", error)});
}

void Analytics::SelectNationAndRegion(std::string_view nationId, std::string_view regionId) {
    // Only the region can be missing. An empty nation would be sent as an empty text.
    Report("select_nation_and_region", {{"nation_id", nationId}, Parameter::Optional("region_id", regionId)});
}

// --- Career

void Analytics::CareerTrackEvent(std::string_view name, const CareerTrack& track, int placement, float time) {
    // The caller chooses the event name, while the mode is fixed. The track's id goes under
    // level_name as in CareerInspectTrack and CareerStartTrack, but its zone is track_zone here
    // and zone there, which matters to whoever compares them.
    Report(name, {{levelName, track.id},
                  {"track_zone", track.zone},
                  {"track_number", track.number},
                  {"mode", "career"},
                  {"current_placement", placement},
                  {"best_placement", track.bestPlacement},
                  {"beaten_track", track.isBeaten},
                  {"time", static_cast<double>(time)}});
}

void Analytics::CareerCompleteChallenge(std::string_view challengeId) {
    Report("complete_career_challenge", {{"challenge_id", challengeId}});
}

void Analytics::CareerInspectTrack(std::string_view trackId, int zone, int trackNumber) {
    Report("inspect_track", {{levelName, trackId}, {"zone", zone}, {"track_number", trackNumber}});
}

void Analytics::CareerStartTrack(std::string_view trackId, int zone, int trackNumber) {
    Report("career_start_track", {{levelName, trackId}, {"zone", zone}, {"track_number", trackNumber}});
}

void Analytics::CareerMenu(int zone) {
    Report("career_menu", {{"zone", zone}});
}

void Analytics::CareerClickUnlockZone(int zone, bool meetsRequirements) {
    // Level and currency are read at the click, so they show what the player has at the moment of
    // the caller's verdict on the requirements.
    const Player player = describePlayer();
    Report("career_click_unlock_zone", {{"zone", zone},
                                        {"player_level", player.level},
                                        {"soft_currency", player.softCurrency},
                                        {"meets_requirements", meetsRequirements}});
}

// --- Gear bags

void Analytics::FreeLootBox(std::string_view rewardKey, std::string_view type, int tier) {
    Report("lootbox_free", {{"type", type}, {"tier", tier}, {"reward_key", rewardKey}});
}

void Analytics::ReceiveLootBox(std::string_view type, int tier, int trophies) {
    Report("lootbox_receive", {{"type", type}, {"tier", tier}, {"trophies", trophies}});
}

// The cost and the two times are int64_t in a row, so the compiler does not notice when a caller
// swaps them.
void Analytics::LootBoxOpen(int64_t cost, int64_t secondsLeft, int64_t secondsWaited, std::string_view type) {
    Report(
        "lootbox_open",
        {{"cost", cost}, {"seconds_left", secondsLeft}, {"seconds_waited", secondsWaited}, {"type", type}});
}

void Analytics::LootBoxDismantle(std::string_view type, std::string_view otherType) {
    Report("lootbox_dismantle", {{"type", type}, {"other_type", otherType}});
}

void Analytics::LootBoxDiscard(std::string_view type) {
    Report("lootbox_discard", {{"type", type}});
}

// --- Versus

void Analytics::ReportVersusStart(std::string_view name, int raceCount, int trophies, int playerRank,
                                  const VersusSearch& search) {
    // Shared by the starts against a human, against a bot and in the onboarding. A parameter added
    // here reaches all three, which differ only in their names.
    Report(name, {{"race_count", raceCount},
                  {"trophies", trophies},
                  {"player_rank", playerRank},
                  {"search_time_seconds", search.seconds},
                  {"trophy_difference", search.trophyDifference},
                  {"requests", search.requests}});
}

void Analytics::VersusStartRace(int raceCount, int trophies, int playerRank) {
    // Has no search values, unlike the starts that go through ReportVersusStart.
    Report("versus_start_race",
           {{"race_count", raceCount}, {"trophies", trophies}, {"player_rank", playerRank}});
}

void Analytics::VersusStartRaceHuman(int raceCount, int trophies, int playerRank,
                                     const VersusSearch& search) {
    ReportVersusStart("versus_start_race_human", raceCount, trophies, playerRank, search);
}

void Analytics::VersusStartRaceBot(int raceCount, int trophies, int playerRank, const VersusSearch& search) {
    ReportVersusStart("versus_start_race_bot", raceCount, trophies, playerRank, search);
}

void Analytics::VersusStartRaceOnboarding(int raceCount, int trophies, int playerRank) {
    // No search is passed in, so a default VersusSearch fills its three parameters and the event
    // keeps the shape of the other two.
    ReportVersusStart("versus_start_race_onboarding", raceCount, trophies, playerRank, {});
}

void Analytics::VersusStartRaceCancel(int requests, double matchMakingTime) {
    // time is how long the matchmaking took, while in versus_exit_race_early it belongs to the
    // race.
    Report("versus_start_race_cancel", {{"requests", requests}, {"time", matchMakingTime}});
}

void Analytics::VersusStartRaceFailed(bool isBot) {
    Report("versus_start_race_failed", {{"is_bot", isBot}});
}

void Analytics::VersusExitRaceEarly(int raceCount, bool isBot, int trophies, int playerRank, float time,
                                    int currentPlacement, float bikeTier, std::string_view trackId) {
    // The track goes under track_id here, not under level_name as in the career events.
    Report("versus_exit_race_early", {{"race_count", raceCount},
                                      {"is_bot", isBot},
                                      {"trophies", trophies},
                                      {"player_rank", playerRank},
                                      {"time", static_cast<double>(time)},
                                      {"current_placement", currentPlacement},
                                      {"bike_tier", static_cast<double>(bikeTier)},
                                      {"track_id", trackId}});
}

void Analytics::ReportVersusFinish(std::string_view name, const VersusResult& result) {
    // Both finish events are built here, so their parameters stay alike. The values come from the
    // result as they are; rank_change and trophies_added are not worked out from the others.
    Report(name, {{"race_count", result.raceCount},
                  {"is_bot", result.isBot},
                  {"trophies", result.trophies},
                  {"player_rank", result.playerRank},
                  {"trophy_difference", result.trophyDifference},
                  {"rank_change", result.rankChange},
                  {"trophies_added", result.trophiesAdded},
                  {"reward_rarity", result.rewardRarity}});
}

void Analytics::VersusFinishRace(const VersusResult& result) {
    ReportVersusFinish("versus_finish_race", result);
}

// Differs from VersusFinishRace in the event name only.
void Analytics::VersusFinishRaceMainMenu(const VersusResult& result) {
    ReportVersusFinish("versus_finish_race_main_menu", result);
}

void Analytics::VersusForfeitRace(bool isBot) {
    Report("versus_forfeit_race", {{"is_bot", isBot}});
}

// --- Economy

std::vector<Analytics::Parameter> Analytics::WithProgress(std::vector<Parameter> parameters) {
    // Adds how far the player has come to the caller's own parameters, as it stands at the moment
    // of the event. The list is taken by value, so a caller can pass one in braces and gets the
    // longer one back. It must not contain these three names already, since Report would write
    // them twice.
    parameters.insert(parameters.end(), {{"completed_career_tracks", describePlayer().completedCareerTracks},
                                         {"versus_matches_played", stats().versusMatchesPlayed},
                                         {"event_matches_played", stats().eventRacesFinished}});
    return parameters;
}

void Analytics::EventPlayerPurchase(CurrencyType currency, double amount, std::string_view purchaseId,
                                    std::string_view source, int64_t balanceBeforePurchase) {
    // A purchase carries the balance before it, earnings the one after: 30 spent from 100 go out
    // with 100, 30 earned on top of 100 with 130. The callers supply both balances, and nothing is
    // calculated or compared here.
    Report("player_purchase", WithProgress({{"currency", currency},
                                            {"amount", amount},
                                            {"purchase_id", purchaseId},
                                            {"source", source},
                                            {"balance_before_purchase", balanceBeforePurchase}}));
}

void Analytics::EventPlayerEarnings(CurrencyType currency, int64_t amount, int64_t newBalance,
                                    std::string_view source) {
    // The amount is a whole number here, whereas a purchase can have a fraction.
    Report(
        "player_earnings",
        WithProgress(
            {{"currency", currency}, {"amount", amount}, {"new_balance", newBalance}, {"source", source}}));
}

void Analytics::EventReceivedItem(std::string_view itemId, int64_t amount, std::string_view source) {
    Report("received_item", WithProgress({{"item_id", itemId}, {"amount", amount}, {"source", source}}));
}

void Analytics::PurchaseForGameCurrency(const StorePurchase& purchase, std::string_view purchasedFrom) {
    const Player player = describePlayer();
    // The day is sent by local and by server time, because the two can differ around midnight; the
    // weeks come ready from the purchase. The five bike values are added up, so 10, 12, 8, 9 and
    // 11 are sent as 50.
    Report("game_currency_purchase",
           WithProgress({{"product_id", purchase.productId},
                         {"currency_type", purchase.isForHardCurrency ? "hard" : "soft"},
                         {"currency_amount", purchase.price},
                         {"purchased_from", purchasedFrom},
                         {"store_day_local_time", DayName(Utils::TimeUtil::serverTimeLocal())},
                         {"store_day_server_time", DayName(Utils::TimeUtil::serverTime())},
                         {"store_week_local_time", purchase.localWeek},
                         {"store_week_server_time", purchase.serverWeek},
                         {"player_level", player.level},
                         {"total_bike_stats", player.speed + player.acceleration + player.traction +
                                                  player.weight + player.handling}}));
}

// --- Races and race events

void Analytics::EventRaceStarted(std::string_view raceId, bool isBot, RaceType raceType) {
    // bot is the text "true" or "false", while the versus events send is_bot as 1 or 0.
    // EventRaceEnded writes it the same way, so the two have to change together.
    Report("race_started",
           WithProgress({{"race_id", raceId}, {"bot", isBot ? "true" : "false"}, {"race_type", raceType}}));
}

void Analytics::EventRaceEnded(std::string_view raceId, bool isBot, RaceType raceType, const RaceEnd& end) {
    std::vector<Parameter> parameters = WithProgress({{"race_id", raceId},
                                                      {"bot", isBot ? "true" : "false"},
                                                      {"gear_spec", end.gearSpec},
                                                      {"race_type", raceType}});
    // These follow the progress, so the event lists 4 parameters of the race, 3 of the progress
    // and 8 of its end, 15 in all.
    parameters.insert(parameters.end(), {{"end_reason", end.endReason},
                                         {"race_duration", end.raceDuration},
                                         {"crashes", end.crashes},
                                         {"initial_wait_time", end.initialWaitTime},
                                         {"placement", end.placement},
                                         {"trophies_delta", end.trophiesDelta},
                                         {"trophies_after_change", end.trophiesAfterChange},
                                         {"bike_stats", end.bikeStats}});
    Report("race_ended", parameters);
}

void Analytics::EventTracksMenu(const RaceEvent& raceEvent) {
    // Whether the event is running is judged by the server's time, not by the local one.
    Report("event_tracks_menu",
           {{"event_id", raceEvent.id}, {"is_active", raceEvent.IsActive(Utils::TimeUtil::serverTime())}});
}

void Analytics::EventStartRace(const RaceEvent& raceEvent, int trackIndex) {
    // The player's level and the count of finished event races are also in event_finish_race, so a
    // start can be compared with its end.
    Report("event_start_race", {{"event_id", raceEvent.id},
                                {"track_index", trackIndex},
                                {"player_level", describePlayer().level},
                                {"num_event_races_finished", stats().eventRacesFinished}});
}

void Analytics::EventExitToMenu(const RaceEvent& raceEvent, int trackIndex, int numberOfRestartsThisSession) {
    Report("event_exit_to_menu", {{"event_id", raceEvent.id},
                                  {"track_index", trackIndex},
                                  {"num_restarts_this_session", numberOfRestartsThisSession}});
}

void Analytics::EventFinishRace(const RaceEvent& raceEvent, std::string_view levelId, bool didWin,
                                bool didImproveTime, const Ranks& ranks) {
    // The count of finished races is read now. Whether it includes this race depends on whether
    // the caller has updated the stats before the call.
    Report("event_finish_race", {{"event_id", raceEvent.id},
                                 {"level_id", levelId},
                                 {"did_win", didWin},
                                 {"did_improve_time", didImproveTime},
                                 {"global_rank", ranks.global},
                                 {"national_rank", ranks.national},
                                 {"regional_rank", ranks.regional},
                                 {"player_level", describePlayer().level},
                                 {"num_event_races_finished", stats().eventRacesFinished}});
}

void Analytics::EventTrackLeaderboard(const RaceEvent& raceEvent, int trackIndex, const Ranks& ranks) {
    // The ranks are passed on as they come; no value is turned into a missing one, as
    // Parameter::Optional does for texts.
    Report("event_track_leaderboard", {{"event_id", raceEvent.id},
                                       {"track_index", trackIndex},
                                       {"global_rank", ranks.global},
                                       {"national_rank", ranks.national},
                                       {"regional_rank", ranks.regional}});
}

void Analytics::EventOverallLeaderboard(const RaceEvent& raceEvent, const Ranks& ranks) {
    // Covers the race event as a whole, so there is no track_index, which EventTrackLeaderboard
    // has.
    Report("event_overall_leaderboard", {{"event_id", raceEvent.id},
                                         {"global_rank", ranks.global},
                                         {"national_rank", ranks.national},
                                         {"regional_rank", ranks.regional}});
}
