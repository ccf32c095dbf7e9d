/*
 * Works out the race events from the number of the week, counted from the first Monday of 1970, so
 * none has to be stored. List and Find turn a moment or an id into such a number and let MakeJam
 * and MakeCup build the event. Ids, names and tracks follow from it, so another formula or another
 * order of the levels alters past events too.
 */
#include "server/Calendar.h"

#include "server/GameData.h"

#include <algorithm>
#include <array>

namespace BackEnd::Calendar {
namespace {

constexpr int64_t second = 1000, hour = 3600 * second, day = 24 * hour, week = 7 * day;
// 1 January 1970 was a Thursday, so the first Monday came four days later.
constexpr int64_t firstMonday = 4 * day;  // of 1970
constexpr int64_t weeksKept = 3;
constexpr int64_t longestRace = 900 * second;

constexpr std::array<std::string_view, 12> names{"Mudflap",   "Rusty Chain", "Loud Goose", "Flat Tire",
                                                 "Kickstand", "Dusty Otter", "Big Air",    "Low Fuel",
                                                 "Wheelie",   "Hot Exhaust", "Sandstorm",  "Third Elbow"};

std::string NameOf(int64_t number) {
    return std::string(names[static_cast<size_t>(number) % names.size()]);
}

// The levels take turns, so that neighbouring weeks never share one.
std::vector<std::string> ChooseTracks(int64_t first, int64_t count) {
    const auto& levels = GameData::Levels();
    std::vector<std::string> tracks;
    for (int64_t i = first; i < first + count; ++i)
        tracks.push_back(levels[static_cast<size_t>(i) % levels.size()]);
    return tracks;
}

// Each place of the table has a reward of its own, such as "event_place_10", and gets those of the places
// behind it too.
std::vector<ZarvoNet::API::Qrux::EventPrize> ReadPrizes() {
    constexpr std::string_view place = "event_place_";
    std::vector<ZarvoNet::API::Qrux::EventPrize> prizes;
    // Ranges grow from row to row: event_place_1 gives 1 to 1, and event_place_3 after it gives 2
    // to 3. Rows without a place keep the range above them, so one place can have several rewards.
    int64_t first = 1, last = 0;
    for (const auto& cells : GameData::ReadTable("Event Rewards.csv", 8)) {
        if (cells[0].starts_with(place)) {
            first = last + 1;
            last = std::stoll(cells[0].substr(place.size()));
        }
        if (last == 0) continue;  // the heading
        const std::string& what = cells[5];
        const bool isItem = what != "hard" && what != "soft" && what != "xp";
        prizes.push_back({.rewardType = isItem         ? "item"
                                        : what == "xp" ? what
                                                       : what + "Currency",
                          .rewardValue = isItem ? what : cells[6],
                          .positionMin = first,
                          .positionMax = last});
    }
    return prizes;
}

RaceEvent MakeJam(int64_t number) {
    return {.id = 2 * number + 1,
            .name = NameOf(number) + " Jam",
            .startDate = firstMonday + number * week,
            .endDate = firstMonday + (number + 1) * week,
            .sessionFreeDailyTime = "06:00",
            .tracks = ChooseTracks(5 * number, 1),
            .unlimitedSessions = true};
}

// Starts on Thursday at 06:00 UTC and ends as the next cup starts. The name is six of twelve
// further on, so it differs from that of the week's jam. The tracks come right after the jam's: in
// week 3 the jam has index 15 and the cup 16 to 18, before they wrap round.
RaceEvent MakeCup(int64_t number) {
    static const auto prizes = ReadPrizes();
    const int64_t start = firstMonday + number * week + 3 * day + 6 * hour;
    return {.id = 2 * number + 2,
            .name = NameOf(number + 6) + " Cup",
            .startDate = start,
            .endDate = start + week,
            .sessionFreeDailyTime = "06:00",
            .tracks = ChooseTracks(5 * number + 1, 2 + number % 2),
            .parsedEventPrizes = prizes,
            .sessionSeconds = 300};
}

}  // namespace

std::vector<RaceEvent> List(int64_t now) {
    const int64_t thisWeek = (now - firstMonday) / week;
    std::vector<RaceEvent> events;
    // The bound at 0 keeps negative numbers out of the indexes.
    for (int64_t number = std::max<int64_t>(thisWeek - weeksKept, 0); number <= thisWeek + 1; ++number) {
        events.push_back(MakeJam(number));
        events.push_back(MakeCup(number));
    }
    return events;
}

std::optional<RaceEvent> Find(int64_t eventId, int64_t now) {
    // Both ids of a week lead back to it: 7 and 8 give 3. Id 0 would be rounded to week 0, hence
    // the check for ids below 1.
    const int64_t number = (eventId - 1) / 2;
    if (eventId < 1 || number > (now - firstMonday) / week + 1) return {};
    return eventId % 2 == 1 ? MakeJam(number) : MakeCup(number);
}

bool IsUnderWay(const RaceEvent& event, int64_t now) {
    return event.startDate < now && now < event.endDate;
}

bool TakesTimes(const RaceEvent& event, int64_t now) {
    return event.startDate < now && now < event.endDate + longestRace;
}

}  // namespace BackEnd::Calendar
