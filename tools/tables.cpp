// ./tool tables: lists what the design tables hold, and what is wrong in them, with file, line and cell.
// ./tool tables KEY: rolls a reward or a gear bag 10,000 times, next to its chances.
// ./tool tables rolls: does so with all of them, as a table for art/economy/rolls.py.
// ./tool tables FILE: prints a design table cell by cell with the typed values; FILE may be a path that was
// copied from Windows. A column has the type that most of its cells have; a cell that is something else ends
// the program with an error that names file, line and cell.

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/data/Format.h"
#include "game/developer/TableCheck.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/CSVLootboxReader.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/Catalogues.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/StoreManager.h"
#include "game/economy/VersusRanking.h"
#include "game/foundation/PathUtil.h"
#include "tools/Tool.h"

#include <algorithm>
#include <iostream>

#include <boost/math/distributions/chi_squared.hpp>
#include <boost/regex.hpp>

namespace {

using Table = CSVReaderStreamingAssets;

// A kind of cell: the pattern that a whole cell must match, and a function that reads the table's
// current cell as this type and prints it.
struct ColumnType {
    const char* name;
    boost::regex pattern;
    void (*print)(Table& table);
};

// The order matters, as TypeOf takes the first of those that fit equally many cells. "12" is an
// integer, a number and a range alike; a column of such cells is one of integers, while "12" and
// "2.5" together make it one of numbers.
const ColumnType types[] = {
    {"a flag", boost::regex("true|false|yes|no|y|n", boost::regex::icase),
     [](Table& table) { std::cout << (table.GetNextBool() ? "yes" : "no"); }},
    {"an integer", boost::regex("\\s*[+-]?\\d+\\s*"), [](Table& table) { std::cout << table.GetNextInt(0); }},
    {"a number", boost::regex("\\s*[+-]?(\\d+\\.?\\d*|\\.\\d+)(e[+-]?\\d+)?\\s*", boost::regex::icase),
     [](Table& table) { std::cout << table.GetNextFloat(0); }},
    {"a percentage", boost::regex("[+-]?\\d+(\\.\\d+)?\\s*%"),
     [](Table& table) { std::cout << table.GetNextPercentageDouble(0) << " %"; }},
    {"a range", boost::regex("\\d+(\\s*-\\s*\\d+)?"),
     [](Table& table) {
         // The pattern also lets a lone number pass as a range, and that is read as an integer.
         if (!table.IsRangeInt()) {
             std::cout << table.GetNextInt(0);
             return;
         }
         const glm::ivec2 range = table.GetNextRangeInt();
         std::cout << range.x << " to " << range.y;
     }},
    {"a duration",
     boost::regex("\\d+\\s*h[a-z]*(\\s*\\d+\\s*m[a-z]*)?|\\d+\\s*m[a-z]*|\\d+:\\d+", boost::regex::icase),
     [](Table& table) { std::cout << table.GetNextTimeSpan().totalMinutes() << " minutes"; }},
    {"a text", boost::regex(".*"), [](Table& table) { std::cout << '"' << table.GetNextString() << '"'; }},
};
// The text has to stay last in the list. It fits any cell, so TypeOf does not count it but falls
// back on it.
const ColumnType& text = types[std::size(types) - 1];

// An empty cell fits every type.
bool Fits(const std::string& cell, const ColumnType& type) {
    return cell.empty() || boost::regex_match(cell, type.pattern);
}

using Lines = std::vector<std::vector<std::string>>;

// The functions below index each line by the columns of the first one, so no line may be shorter
// than that.
Lines ReadLines(const std::string& content) {
    Lines lines;
    CSVReader reader(content);
    for (std::vector<std::string> line(500); reader.ReadNextLine(line);) lines.push_back(line);
    return lines;
}

// The type that most cells of a column have; a text when that is less than half of them.
const ColumnType& TypeOf(const Lines& lines, size_t firstLine, size_t column) {
    const ColumnType* best = &text;
    size_t bestCount = 0, filledCount = 0;
    for (const ColumnType& type : types) {
        size_t count = 0;
        filledCount = 0;
        for (size_t i = firstLine; i < lines.size(); ++i) {
            const std::string& cell = lines[i][column];
            if (cell.empty()) continue;
            ++filledCount;
            // Text would win every column if it were counted here.
            if (&type != &text && Fits(cell, type)) ++count;
        }
        if (count > bestCount) best = &type, bestCount = count;
    }
    // Of ten filled cells five integers are enough, four make the column a text. A column without
    // filled cells is a text as well.
    return bestCount * 2 >= filledCount ? *best : text;
}

// Headings are the lines at the top down to the last one whose cells mostly do not fit their columns.
size_t CountHeadings(const Lines& lines) {
    std::vector<const ColumnType*> columns;
    // These types are still judged with the headings among the cells; Print judges them again
    // without.
    for (size_t i = 0; !lines.empty() && i < lines[0].size(); ++i) columns.push_back(&TypeOf(lines, 0, i));
    size_t count = 0;
    for (size_t line = 0; line < lines.size(); ++line) {
        int fitting = 0;
        for (size_t i = 0; i < columns.size(); ++i) {
            const std::string& cell = lines[line][i];
            // Only filled cells in columns with a type other than text have a vote, since anything
            // would fit a text.
            if (!cell.empty() && columns[i] != &text) fitting += Fits(cell, *columns[i]) ? 1 : -1;
        }
        if (fitting > 0) break;
        // A tie decides nothing: such a line is a heading only if a later one is. Take a title
        // alone, then "name, price", then "bolt, 5". The second column is one of integers, as half
        // of its filled cells are. The title scores 0, the next line -1 and sets the count to 2,
        // and the third scores 1 and ends the search.
        if (fitting < 0) count = line + 1;
    }
    return count;
}

void Print(const std::string& path) {
    const std::string content = Engine::ReadFile(path);
    const Lines lines = ReadLines(content);
    const size_t headingCount = CountHeadings(lines);

    // One more than the index of the last column that is filled in some line; the empty ones
    // behind it are left out.
    size_t width = 0;
    for (const auto& line : lines)
        for (size_t i = width; i < line.size(); ++i)
            if (!line[i].empty()) width = i + 1;
    std::vector<const ColumnType*> columns;
    for (size_t i = 0; i < width; ++i) columns.push_back(&TypeOf(lines, headingCount, i));

    Table table(std::filesystem::path(path).filename(), static_cast<int>(width));
    table.Read(content, [&] {
        while (table.ReadNextLine()) {
            // The table counts its lines from 0, the printed numbers start at 1.
            const bool isHeading = table.currentLine() < static_cast<int>(headingCount);
            std::cout << "line " << table.currentLine() + 1 << (isHeading ? ", heading" : "") << '\n';
            for (size_t i = 0; i < width; ++i) {
                const ColumnType& type = isHeading ? text : *columns[i];
                const std::string cell = table.GetNextString();
                if (cell.empty()) continue;
                if (!Fits(cell, type)) throw Engine::FormatError('"' + cell + "\" is not " + type.name);
                // Reading the text has moved the table on to the next cell. This goes back, so
                // that the same cell can be read once more as its type.
                table.MoveCurrentPostIndex(static_cast<int>(i));
                std::cout << "  cell " << i + 1 << ", " << type.name << ": ";
                type.print(table);
                std::cout << '\n';
            }
        }
    });
}

// --- All tables

void Load(Engine::Application& application) {
    // Loading makes progress only while frames run. A failure becomes an error here, so what
    // follows can rely on the catalogues.
    const auto loaded = Catalogues::Load(application.helper());
    while (loaded.isPending()) application.RunFrame();
    if (loaded.isRejected()) throw Engine::FormatError(loaded.failure().message);
}

// Whether everything is right.
bool ListAndCheck() {
    const std::pair<const char*, size_t> counts[] = {
        {"bike parts", BikePartManager::allParts().size()},
        {"decals", BikePartManager::allPartDecals().size()},
        {"colours", ItemColorManager::allColors().size()},
        {"pieces of rider gear", RiderGearManager::allRiderGearDecals().size()},
        {"gear sets", RiderGearManager::allRiderGearSets().size()},
        {"rewards", CSVRewardManager::csvRewards().size()},
        {"gear bags", LootBoxManager::allLootBoxes().size()},
        {"kinds of their contents", CSVLootboxReader::lootboxes().size()},
        {"leagues", static_cast<size_t>(VersusRanking::maxRank())},
        {"store offers", StoreManager::allStoreOffers().size()},
    };
    for (const auto& [what, count] : counts) std::cout << count << ' ' << what << '\n';
    const auto faults = TableCheck::FindFaults();
    // Faults go to the error stream, apart from the counts, and also decide the exit code.
    for (const std::string& fault : faults) std::cerr << fault << '\n';
    return faults.empty();
}

// --- Rolling

constexpr int numRolls = 10000;
// Used both for rolling a bag and for listing its chances, so that the two can be compared.
constexpr int bagTier = 3;

// How often each item came; currencies under the names that the tables have for them.
template <class Roll>
std::map<std::string, int> Count(Roll roll) {
    std::map<std::string, int> counts;
    for (int i = 0; i < numRolls; ++i) {
        const Reward reward = roll();
        // Counts the rolls that brought an item, not the amount. A roll with two different items
        // counts for both, so the shares of a bag may add up to more than 100 %.
        for (const auto& [id, amount] : reward.itemRewards) ++counts[id];
        if (reward.soft > 0) ++counts["soft_currency"];
        if (reward.hard > 0) ++counts["hard_currency"];
        if (reward.xp > 0) ++counts["xp_item"];
    }
    return counts;
}

std::map<std::string, int> RollBag(const CSVLootboxReader::NewLootboxReward& bag) {
    return Count([&] { return bag.GetReward(bagTier); });
}

// Rolls each channel alone and tells whether chance explains how far that is from the stated chances; it does
// not in one of 100 cases.
bool RollReward(const CSVRewardManager::CSVReward& reward) {
    constexpr double significance = 0.01;
    bool fits = true;
    const auto chances = CSVRewardManager::GetDropChances(reward.name).value();
    for (size_t i = 0; i < chances.size(); ++i) {
        // A reward with just this channel, so that what the others give does not blur its counts.
        const CSVRewardManager::CSVReward channel{reward.name, {reward.channels[i]}};
        auto counts = Count([&] { return channel.Roll(); });
        std::cout << "channel " << reward.channels[i].name << '\n';
        // What the items leave of 100 % is the chance of getting nothing, and what they leave of
        // the rolls is how often that happened.
        double distance = 0, nothing = 100;
        int numNothing = numRolls;
        const auto compare = [&](const std::string& what, double chance, int count) {
            const double expected = numRolls * chance / 100;
            // The usual chi-square sum. A chance of 2.5 % lets one expect 250 of 10,000 rolls; 270
            // of them add 20 * 20 / 250 = 1.6. An expected 0 would divide by zero.
            if (expected > 0) distance += (count - expected) * (count - expected) / expected;
            std::cout << Engine::Format("  {0:F2} % of {1:F2} %  {2}\n", 100.0 * count / numRolls, chance,
                                        what);
        };
        for (const auto& [item, chance] : chances[i]) {
            compare(item, chance, counts[item]);
            nothing -= chance;
            numNothing -= counts[item];
        }
        // Chances that add up to 100 % may leave a tiny remainder from rounding, which must not
        // pass for an outcome of its own.
        const bool canBeNothing = nothing > 1e-6;
        if (canBeNothing) compare("nothing", nothing, numNothing);
        // One less than the number of outcomes: three items and nothing give 3, three items that
        // fill the 100 % give 2.
        const auto freedom = static_cast<double>(chances[i].size() + canBeNothing - 1);
        // With a single possible outcome there is nothing to test, and the distribution needs a
        // freedom above 0.
        if (freedom == 0) continue;
        // The probability that luck alone leads to a greater distance. At a freedom of 1 it falls
        // below 1 % from a distance of about 6.6 on.
        const double likelihood =
            boost::math::cdf(boost::math::complement(boost::math::chi_squared(freedom), distance));
        // One channel that does not fit is enough to fail the reward, but the others are still
        // rolled and printed.
        fits &= likelihood >= significance;
        std::cout << Engine::Format("  chi-square {0:F1}, which chance exceeds in {1:F1} % of all cases\n",
                                    distance, 100 * likelihood);
    }
    return fits;
}

// Rewards are looked up first, so a key that is also a gear bag's shows the reward.
bool RollKey(const std::string& key) {
    if (const auto* reward = CSVRewardManager::GetCsvReward(key)) return RollReward(*reward);
    const auto* bag = CSVLootboxReader::GetLootbox(key);
    if (!bag) throw Engine::FormatError("There is no file, no reward and no gear bag \"" + key + '"');
    for (size_t i = 0; i < bag->channels.size(); ++i) {
        std::cout << Engine::Format("channel {0}, {1} %\n", i + 1, bag->channels[i].channelDropChance);
        // Drop chances of items are shares of 1 and are multiplied by 100 for printing, whereas
        // that of the channel is printed as it is.
        for (const auto& label : bag->channels[i].labels)
            for (const auto& [example, item] : label->GetGenericItemsAndDropChances(bagTier))
                std::cout << Engine::Format("  {0:F2} %  {1}\n", 100 * item.dropChance, item.title);
    }
    std::cout << Engine::Format("a bag of tier {0}, rolled\n", bagTier);
    for (const auto& [item, count] : RollBag(*bag))
        std::cout << Engine::Format("  {0:F2} %  {1}\n", 100.0 * count / numRolls, item);
    // The stated and the rolled shares of a bag are only printed side by side, not tested, so a
    // bag always succeeds.
    return true;
}

void RollAll() {
    const auto print = [](const std::string& key, const std::map<std::string, int>& counts) {
        for (const auto& [item, count] : counts) std::cout << key << ',' << item << ',' << count << '\n';
    };
    for (const auto& [key, reward] : CSVRewardManager::csvRewards())
        print(key, Count([&reward = reward] { return reward.Roll(); }));
    // The prefix keeps a bag apart from a reward with the same key.
    for (const auto& bag : CSVLootboxReader::lootboxes()) print("bag " + bag.key, RollBag(bag));
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    if (argumentCount > 2) throw Misuse("usage: ./tool tables [KEY | FILE | rolls]");
    const std::string what = argumentCount == 2 ? arguments[1] : "";
    // The path is tried as given, then converted. This comes before the keys, so a file named like
    // a key wins, and printing one does not need the catalogues.
    for (const std::string& file : {what, Utils::PathUtil::ToLinuxFriendlyPath(what)})
        if (std::filesystem::is_regular_file(file)) return Print(file), 0;
    Engine::Application application;
    Load(application);
    if (what.empty()) return ListAndCheck() ? 0 : 1;
    if (what == "rolls") return RollAll(), 0;
    // The exit code is 1 if the rolls do not fit the chances, as it is above if the tables have
    // faults.
    return RollKey(what) ? 0 : 1;
}
