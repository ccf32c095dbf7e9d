/*
 * Checks the designers' tables and gathers the faults as text. FindFaults first loads the
 * catalogues and missions, because many rules look things up in the loaded data, and then passes
 * one Checker through the checks for parts, looks, rewards, career, bags and store. A Rule takes
 * the text of a cell and returns the problem, or an empty string when it fits; small functions
 * build such rules from limits, word lists, lookups or other rules. The Checker reads the files
 * cell by cell and puts the place of the cell before each problem. Conditions that span several
 * lines or tables go through Expect instead.
 */
#include "game/developer/TableCheck.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Format.h"
#include "engine/data/Resources.h"
#include "engine/data/TextTable.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/BikePartStat.h"
#include "game/economy/CSVLootboxReader.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Catalogues.h"
#include "game/economy/Item.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/OpponentEquipmentManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/StoreManager.h"
#include "game/foundation/StringExt.h"
#include "game/missions/MissionManager.h"
#include "game/services/GameABTests.h"

#include <algorithm>
#include <climits>
#include <set>

using Engine::Format;
using StringExt::ToLower;

namespace TableCheck {
namespace {

/// Says what is wrong with a cell; nothing when it fits.
using Rule = std::function<std::string(const std::string& cell)>;

// --- What a cell can be

std::string Filled(const std::string& cell) {
    return cell.empty() ? "is empty" : "";
}

// A 0 passes as well as an empty cell, so a column of numbers may be filled with zeros where it
// has no use.
std::string Empty(const std::string& cell) {
    return cell.empty() || cell == "0" ? "" : "is never used";
}

// The percent sign is trimmed off, so 50% is compared as 50. Both limits belong to the range, and
// without a second argument the upper one is INT_MAX.
Rule Number(double least, double most = INT_MAX) {
    return [=](const std::string& cell) {
        const double number = StringExt::ToDouble(StringExt::Trim(cell, "%"));
        return number < least || number > most ? Format("is not from {0} to {1}", least, most) : "";
    };
}

// The inner rule is not called for an empty cell, so Number(1) does not have to make a number of
// it.
Rule OrEmpty(Rule rule) {
    return [=](const std::string& cell) { return cell.empty() ? "" : rule(cell); };
}

/// One of some words, in any case.
Rule Word(std::set<std::string> words) {
    // The cell is put in small letters before the lookup, so the words given to this rule must be
    // in small letters themselves.
    return [=](const std::string& cell) { return words.contains(ToLower(cell)) ? "" : "is not known here"; };
}

const Rule flag = Word({"true", "false", "yes", "no"});

// One of the two parts is enough: 45m passes without hours, and 2h without minutes.
std::string Duration(const std::string& cell) {
    return StringExt::NumberBefore(cell, 'h') || StringExt::NumberBefore(cell, 'm')
               ? ""
               : "is no time like 2h 30m";
}

/// What players read, in each language.
std::string Text(const std::string& cell) {
    // The first language without the text ends the search, so a key that is missing in both is
    // reported for English alone.
    for (const std::string language : {"English", "Swedish"}) {
        const auto texts = Engine::Resources::Load<Engine::TextTable>("texts/tables/" + language);
        if (!texts || !texts->Find("CSV/" + cell)) return "has no text in " + language;
    }
    return "";
}

/// An asset that is listed in art/economy/art.csv.
Rule Art(const std::string& folder, const std::string& ending = "") {
    // The list is read once, when the rule is made, and the rule keeps its own copy for the cells
    // that follow.
    const std::string list = Engine::ReadFile(
        Engine::Application::Current().options.assetsFolder.parent_path() / "art/economy/art.csv");
    // The line break in front and the comma behind make sure that the whole first column matches:
    // with the folder Badges, the cell gold does not match a line that starts with
    // Badges/gold_big. The first line of the list has no line break before it and so cannot match.
    return [=](const std::string& cell) {
        return list.find('\n' + folder + '/' + cell + ending + ',') == list.npos ? "is no known asset" : "";
    };
}

// --- What it can refer to

template <class Find>
Rule Known(Find find, const char* what) {
    // The result of find is only tested for true or false, so a lookup that returns a pointer fits
    // as well as one that returns a bool.
    return [=](const std::string& cell) { return find(cell) ? "" : std::string("is no ") + what; };
}

/// The id of something that players can own.
std::string NewItem(const std::string& cell) {
    if (cell.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_") != cell.npos)
        return "has other characters than small letters, digits and _";
    // The catalogues are loaded by now, so exactly one hit is expected, which is the entry of this
    // item itself.
    return Item::FindAll(cell).size() == 1 ? "" : "stands in two catalogues";
}

std::string KnownItem(const std::string& cell) {
    // These three ids pass without a look into the catalogues.
    const bool isMoney = cell == "soft_currency" || cell == "hard_currency" || cell == "xp_item";
    return isMoney || !Item::FindAll(cell).empty() ? "" : "is nothing that one can own";
}

// The constants from here on hold the lookup functions and not their results. That is why they can
// be made at the start of the program, before any table is loaded.
const Rule color = Known(ItemColorManager::GetItemColor, "colour");
const Rule reward = Known(CSVRewardManager::GetCsvReward, "reward");
const Rule bagContents = Known(CSVLootboxReader::GetLootbox, "contents of a gear bag");
const Rule bag =
    Known([](const std::string& key) { return LootBoxManager::allLootBoxes().contains(key); }, "gear bag");

// The brand is looked up together with the garment, so the same brand can pass in one column and
// fail in another.
Rule BrandOf(RiderGearType garment) {
    return [=](const std::string& cell) {
        return RiderGearManager::GetRiderGearDecalIdForBrand(cell, garment).empty()
                   ? "makes no " + ToLower(Engine::NameOf(garment))
                   : "";
    };
}

// --- Tables

class Checker {
public:
    // In the order in which the checks run; FindFaults returns this list.
    std::vector<std::string> faults;

    void Add(std::vector<std::string> more) { faults.insert(faults.end(), more.begin(), more.end()); }
    // The caller builds the text before the condition is tested, so it must be valid to build even
    // when nothing is wrong. CheckRanks therefore tests its pointer again inside the text.
    void Expect(bool isTrue, const std::string& fault) {
        if (!isTrue) faults.push_back(fault);
    }

    /// Checks each line, with rules for the cells below some headings.
    void Check(const std::string& fileName, int headings,
               const std::vector<std::pair<std::string, Rule>>& rules) {
        ForEachLine(fileName, headings, [&](CSVReaderStreamingAssets& line) {
            // At finds the cell by its heading, so the rules can be listed in another order than
            // the columns, and columns without a rule are not looked at.
            for (const auto& [heading, rule] : rules) CheckCell(line.At(heading), rule);
        });
    }
    /// The same with a rule for each cell of a table without headings; the last one holds for all cells
    /// behind it, too.
    void CheckCells(const std::string& fileName, int headings, const std::vector<Rule>& rules) {
        ForEachLine(fileName, headings, [&](CSVReaderStreamingAssets& line) {
            // With three rules, the cells 0 to 4 get the rules 0, 1, 2, 2 and 2. The list must
            // hold at least one rule, as size() - 1 would wrap around for an empty one.
            for (size_t i = 0; !line.EndOfRow(); ++i) CheckCell(line, rules[std::min(i, rules.size() - 1)]);
        });
    }

private:
    // Both kinds of check go through here. The function gets the reader itself, standing on a line
    // of data, and takes from it the cells that it needs.
    template <class Function>
    static void ForEachLine(const std::string& fileName, int headings, Function function) {
        constexpr int mostCells = 500;
        CSVReaderStreamingAssets table(fileName, mostCells);
        const auto path = Engine::Application::Current().options.assetsFolder / "data" / fileName;
        table.Read(Engine::ReadFile(path), [&] {
            // The heading lines are taken off first, so that they are not checked as data; a table
            // that starts with data passes 0.
            table.ReadHeadings(headings);
            while (table.ReadNextLine()) function(table);
        });
    }
    void CheckCell(CSVReaderStreamingAssets& table, const Rule& rule) {
        // Reading a cell moves the reader on, and this is what brings the loop in CheckCells to
        // the end of the row.
        const std::string cell = table.GetNextString();
        std::string problem;
        // A rule that reads a number can throw on other text. Caught here, this becomes a fault
        // like the others, and the check goes on with the next cell.
        try {
            problem = rule(cell);
        } catch (const Engine::FormatError&) {
            problem = "is not a number";
        }
        if (!problem.empty()) faults.push_back(table.place() + ": \"" + cell + "\" " + problem);
    }
};

void CheckParts(Checker& checker, BikePartType type, const std::string& fileName) {
    using enum BikePartStat;
    // A part with nothing but its type is enough to ask how many meshes and surfaces this kind
    // uses.
    const BikePart sample{.type = type};
    const size_t meshes = sample.numMeshes(), surfaces = sample.numSurfaces();
    // Columns that the kind has no use for must be empty or 0. With a count of 2, the indices 0
    // and 1 get the given rule and index 2 gets Empty.
    const auto upTo = [](size_t count, size_t index, const Rule& rule) {
        return index < count ? rule : Rule(Empty);
    };
    // Meshes stand in the list of assets with the ending _lod0, while the cells of the table leave
    // it out.
    const Rule asset = Art("BikeParts"), mesh = Art("BikeParts", "_lod0"), share = Number(0, 1);

    std::vector<std::pair<std::string, Rule>> rules{
        {"Tier", Number(1, BikePart::maxTier)},
        {"Rarity", Word({"common", "rare", "epic"})},
        {"Id", NewItem},
        {"Decal alpha", share},
        {"Mud", share},
        {"Sound", type == BikePartType::Exhaust ? Word({"2stroke", "4stroke"}) : Rule(Empty)},
        {"Holeshot", flag},
        {"Text", Text},
    };
    // The headings are the names of the enum's values, so renaming a value also changes the column
    // that is looked for.
    for (const BikePartStat stat : {Speed, Acceleration, Traction, Weight, Handling})
        rules.emplace_back(Engine::NameOf(stat),
                           BikePartStatTools::HasStat(type, stat) ? Number(0, 1000) : Rule(Empty));
    for (size_t i = 0; i < sample.meshes.size(); ++i)
        rules.emplace_back(Format("Mesh {0}", i), upTo(meshes, i, mesh));
    for (size_t i = 0; i < sample.surfaces.size(); ++i) {
        rules.emplace_back(Format("Base {0}", i), upTo(surfaces, i, asset));
        rules.emplace_back(Format("Normal {0}", i), upTo(surfaces, i, asset));
        // Decals and roughness may be left out on each surface, whereas the base and normal above
        // are required for the surfaces in use. The roughness factor must be a number in each of
        // the columns.
        rules.emplace_back(Format("Decal {0}", i), OrEmpty(asset));
        rules.emplace_back(Format("Roughness {0}", i), OrEmpty(asset));
        rules.emplace_back(Format("Roughness factor {0}", i), share);
    }
    checker.Check(fileName, 2, rules);
}

// Bosses, gear bags and the store count on one part of each kind; a finer one must be a better one.
void CheckRanks(Checker& checker, BikePartType type, const std::string& fileName) {
    const auto worth = [](const BikePart& part) {
        return part.speed + part.acceleration + part.traction + part.weight + part.handling;
    };
    // Stays set across the loops, so that each part is compared with the one found before it.
    const BikePart* last = nullptr;
    // The rank of a part is 3 * (tier - 1) + 2 * rarity, so one tier weighs as much as one and a
    // half steps of rarity. With rarities from 0 to 2, tier 1 with rarity 2 has rank 4, tier 2
    // with rarity 1 has rank 5, and tier 3 with rarity 0 has rank 6. The highest rank is 3 *
    // maxTier + 1, which the limit of the loop just includes.
    for (int rank = 0; rank < 3 * BikePart::maxTier + 2; ++rank)
        for (const auto rarity : Engine::ValuesOf<BikePartRarity>()) {
            // Turns the rank back into a tier. Rank 7 with rarity 2 leaves 3, which is tier 2;
            // with rarity 1 it leaves 5, which is no multiple of 3, so there is no such part.
            const int tiers = rank - 2 * static_cast<int>(rarity), tier = tiers / 3 + 1;
            if (tiers < 0 || tiers % 3 != 0 || tier > BikePart::maxTier) continue;
            const auto parts = BikePartManager::allParts().Where([&](const BikePart& part) {
                return part.type == type && part.tier == tier && part.rarity == rarity;
            });
            checker.Expect(!parts.empty(), Format("{0}: there is no part of tier {1} and rarity {2}",
                                                  fileName, tier, Engine::NameOf(rarity)));
            // After a gap the last part stays as it is, and the next one found is compared with
            // the part before the gap.
            if (parts.empty()) continue;
            // The first part of each tier and rarity stands for its group. It must be worth
            // strictly more than the last one, so equal sums count as a fault too.
            checker.Expect(!last || worth(*parts[0]) > worth(*last),
                           fileName + ": " + parts[0]->id + " is not better than " + (last ? last->id : ""));
            last = parts[0];
        }
}

void CheckLooks(Checker& checker) {
    const Rule grade = Number(0, 4), asset = Art("BikeParts"), gear = Art("RiderGear");
    checker.Check("Bike - Decals.csv", 2,
                  {{"Tier", Number(0, BikePart::maxTier)},
                   {"Brand", Filled},
                   {"Id", NewItem},
                   {"Texture 0", asset},
                   {"Texture 1", OrEmpty(asset)},
                   {"Text", Text},
                   {"Grade", grade}});
    checker.Check("Bike - Colors.csv", 2, {{"Grade", grade}, {"Id", NewItem}, {"Text", Text}});
    checker.Check("RiderGear - Decals.csv", 2,
                  {{"Brand", Filled},
                   {"Id", NewItem},
                   {"Part of a set", flag},
                   {"Base", gear},
                   {"Mask", gear},
                   {"Text", Text},
                   {"Grade", grade}});

    std::vector<std::pair<std::string, Rule>> rules{{"Name", Filled}, {"Id", Filled},  {"Fallback", flag},
                                                    {"Boss", flag},   {"Start", flag}, {"Can be worn", flag}};
    // Each garment brings three columns of its own: its brand and two colours.
    for (const RiderGearType type : RiderGearManager::garments()) {
        const std::string garment(Engine::NameOf(type));
        rules.emplace_back(garment + " brand", BrandOf(type));
        for (const char* colour : {" colour 0", " colour 1"}) rules.emplace_back(garment + colour, color);
    }
    checker.Check("RiderGear - Sets.csv", 2, rules);
    checker.Expect(RiderGearManager::GetRiderGearSet(RiderGearSet::defaultId) != nullptr,
                   std::string("RiderGear - Sets.csv: there is no ") + RiderGearSet::defaultId);
    for (const char* id : {"rough_sand", "autumn_green"})  // every player begins with them
        checker.Expect(ItemColorManager::GetItemColor(id),
                       std::string("Bike - Colors.csv: there is no ") + id);

    checker.Check("Boss Equipment.csv", 1,
                  {{"Zone", Number(-1, CareerManager::currentMaxZoneNumber)},
                   {"Name", Filled},
                   {"Gear set", Known(RiderGearManager::GetRiderGearSet, "gear set")},
                   {"Bike tier", Number(1, BikePart::maxTier)}});
    // The lookup hands back a blueprint and not a pointer that could be tested, so the zone inside
    // it is compared with the one that was asked for.
    for (int zone = 1; zone <= CareerManager::currentMaxZoneNumber; ++zone)
        checker.Expect(OpponentEquipmentManager::GetBossBlueprint(zone).zone == zone,
                       Format("Boss Equipment.csv: zone {0} has no boss", zone));
}

void CheckRewards(Checker& checker) {
    // A group needs a name and at least one item; the last rule covers the further cells, which
    // may be empty.
    const std::vector<Rule> items{Filled, KnownItem, OrEmpty(KnownItem)};
    for (const std::string& file : CSVRewardManager::itemGroupFileNames()) checker.CheckCells(file, 1, items);
    // The lower limit keeps out a chance of 0, with which a line could not be drawn.
    const Rule chance = Number(0.001, 100);
    for (const std::string& file : CSVRewardManager::rewardFileNames())
        checker.Check(file, 1,
                      {{"Channel", OrEmpty(Number(1))},
                       {"Channel chance", OrEmpty(chance)},
                       {"Label chance", OrEmpty(chance)},
                       {"Amount", Number(1)},
                       {"Chance", chance}});
    checker.Add(CSVRewardManager::ErrorCheck());
}

void CheckCareer(Checker& checker) {
    // This table has no headings. Whatever stands behind its second column must be empty or 0.
    checker.CheckCells("Zone Unlock Requirement.csv", 0, {Number(1, 99), Number(0), Empty});
    checker.Check("Versus Ranking.csv", 1,
                  {{"Tier", Number(1)},
                   {"Name", Filled},
                   {"Text", Text},
                   {"Badge", Art("Badges")},
                   {"First trophy", Number(0)},
                   {"Last trophy", OrEmpty(Number(1))}});
    // Collects the tracks of all zones, for the count after the loop.
    std::set<std::string> tracks;
    for (int zone = 1; zone <= CareerManager::currentMaxZoneNumber; ++zone) {
        const auto& ids = CareerManager::GetCachedTrackIds(zone);
        tracks.insert(ids.begin(), ids.end());
        checker.Expect(ids.size() == CareerManager::numTracksPerZone,
                       Format("zones.json: zone {0} has {1} tracks, not {2}", zone, ids.size(),
                              CareerManager::numTracksPerZone));
        for (int track = 1; track <= CareerManager::numTracksPerZone; ++track)
            checker.Expect(CareerManager::GetReward(zone, track).has_value(),
                           Format("Career Rewards: track {0} of zone {1} pays nothing", track, zone));
        checker.Expect(CareerManager::GetChallengeReward(zone).has_value(),
                       Format("Career challenges Rewards.csv: those of zone {0} pay nothing", zone));
    }
    // The set keeps a repeated id only once, so one repeat in otherwise full zones leaves it one
    // short of the product. A zone with too few or too many tracks changes the size as well.
    checker.Expect(tracks.size() == CareerManager::currentMaxZoneNumber * CareerManager::numTracksPerZone,
                   "zones.json: a track is there twice");

    checker.Check("Daily Goals Import Sheet - Goals.csv", 1,
                  {{"Levels", Filled}, {"Reward", reward}, {"Name", Text}, {"Description", Text}});
}

void CheckBags(Checker& checker) {
    // Bags have five rarities, where the parts in CheckParts have three.
    const Rule rarity = Word({"scrappy", "common", "rare", "epic", "ultra"});
    for (const auto& lootbox : CSVLootboxReader::lootboxes()) checker.Add(lootbox.ErrorCheck());
    checker.Check("Box Configuration.csv", 1,
                  {{"Tier", Number(1, LootBoxManager::maxTier)},
                   {"Rarity", rarity},
                   {"Key", Filled},
                   {"Text", Text},
                   {"Model", Art("Bags")},
                   {"Icon", Art("Icons")},
                   {"Contents", bagContents},
                   {"Opens in", Duration},
                   {"Saves another", Duration},
                   {"Hard cost", Number(1)}});
    checker.Check("Box Onboarding Boxes.csv", 1, {{"Bag", bag}});
    checker.Check(
        "Box Ladder Drops.csv", 1,
        {{"Tier", OrEmpty(Number(1, LootBoxManager::maxTier))}, {"Bag", bag}, {"Chance", Number(0, 100)}});
    checker.Add(LootBoxManager::ErrorCheck());
    double sum = 0;
    for (const auto& rate : CSVLootboxReader::allFreeBoxDropRates()) sum += rate.dropChance;
    // The sum must be exactly 100, with no margin.
    checker.Expect(sum == 100, Format("Free Lootbox Distribution.csv, the chances add up to {0}%", sum));
}

void CheckStore(Checker& checker) {
    const Rule place = Word({"flash", "dailies", "regulars", "resources", "freebies", "ads"});
    const Rule picture = OrEmpty(Art("Store"));
    // An offer may hold either kind, so the cell passes as soon as one of the two rules has no
    // objection.
    const Rule content = [](const std::string& cell) {
        return reward(cell).empty() || bagContents(cell).empty() ? "" : "is neither a reward nor a gear bag";
    };
    // The column can stay empty; otherwise its key must be a property of the store's test.
    const Rule test =
        OrEmpty(Known([](const std::string& key) { return GameABTests::store.GetProperty(key); },
                      "value that the server can change"));
    std::vector<std::pair<std::string, Rule>> rules{
        {"Week 1", Filled},
        {"Time", OrEmpty(Duration)},
        {"Text", Text},
        {"Price", OrEmpty(Number(1))},
        {"Reward", content},
        {"Duration", OrEmpty(Duration)},
        {"Section", place},
        {"Priority", Number(0)},
        {"Space", Word({"1", "2", "4"})},
        {"Repeats", flag},
        {"% off", OrEmpty(Number(1, 99))},
        {"Extra text", OrEmpty(Text)},
        {"Test", test},
    };
    for (const char* heading :
         {"Background", "Overlay", "Top corner", "Bottom corner", "Icon", "Menu background", "Menu overlay"})
        rules.emplace_back(heading, picture);
    checker.Check("Store Layout.csv", 1, rules);
    const auto& offers = StoreManager::allStoreOffers();
    for (auto offer = offers.begin(); offer != offers.end(); ++offer)
        checker.Expect(
            std::find(offers.begin(), offer, *offer) == offer,
            "Store Layout.csv: " + offer->nameLocKey + " for " + offer->rewardKey + " is there twice");
}

}  // namespace

std::vector<std::string> FindFaults() {
    Engine::Application& application = Engine::Application::Current();
    // Both loads are under way together. The loop below runs the application's frames until they
    // have settled, so this function blocks its caller for that long.
    const auto loaded = Engine::All(
        std::vector{Catalogues::Load(application.helper()), MissionManager::Load(application.helper())});
    while (loaded.isPending()) application.RunFrame();
    // Without the loaded data the rules would have nothing to look things up in, so the message of
    // the failure is the whole result.
    if (loaded.isRejected()) return {loaded.failure().message};

    Checker checker;
    for (const auto& [type, fileName] : BikePartManager::fileNames()) {
        CheckParts(checker, type, fileName);
        CheckRanks(checker, type, fileName);
    }
    CheckLooks(checker);
    CheckRewards(checker);
    CheckCareer(checker);
    CheckBags(checker);
    CheckStore(checker);
    return checker.faults;
}

}  // namespace TableCheck
