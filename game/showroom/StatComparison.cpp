/*
 * Fills a list with one row for each stat that parts would change. A list of item names is first
 * turned into comparisons with the parts on the player's bike, which Sum merges by stat; the other
 * Init then builds the rows from the template, and each row fills in its own texts and colours.
 */
#include "game/showroom/StatComparison.h"

#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/draw/Texture.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/records/Equipment.h"
#include "game/foundation/StringExt.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Equipment;

ENGINE_TYPE(StatComparisonStat, StatComparison)

void StatComparisonStat::Init(const StoreManager::StatComparison& stat, bool showsDifference) {
    // The name of the enum value leads to both the icon and the translated text, so renaming a
    // value needs the icon file and the text key to follow.
    const std::string name = NameOf(stat.type);
    icon->texture = Resources::Load<Texture>("Icons/" + StringExt::ToLower(name));
    if (statName) statName->text = Localisation::Text("Stats/" + name);
    if (statCurrent) statCurrent->text = BikePart::ToMenuBikeStats(stat.current);
    statDiff->text = BikePart::ToMenuBikeStatComparison(stat.difference);
    diffBackground->colour = Style::ColourOf(stat.difference == 0  ? "line"
                                             : stat.difference > 0 ? "lagoon"
                                                                   : "red");
    diffBackground->object().SetActive(showsDifference);
}

void StatComparison::Init(const Stats& comparison, bool showsDifferences) {
    // Old rows go first, so Init can be called again on the same list.
    object().RemoveChildren();
    for (const StoreManager::StatComparison& stat : comparison)
        row->Instantiate(&object()).Find<StatComparisonStat>()->Init(stat, showsDifferences);
}

void StatComparison::Init(const std::vector<std::string>& items) {
    const Equipment::Bike& bike = UserDataManager::Get<Equipment>().data.bike;
    std::vector<Stats> comparisons;
    // An item is left out when no part has its name or when the bike has no part of that type to
    // compare it with.
    for (const std::string& id : items)
        if (const BikePart* part = BikePartManager::GetBikePart(StringExt::Trim(id)))
            if (const BikePart* equipped = bike.GetPart(part->type))
                comparisons.push_back(StoreManager::CompareParts(*part, *equipped));
    Init(Sum(comparisons));
}

StatComparison::Stats StatComparison::Sum(const std::vector<Stats>& comparisons) {
    Stats sum;
    for (const Stats& comparison : comparisons) {
        for (const StoreManager::StatComparison& stat : comparison) {
            // Stats keep the order in which they first appear. Two parts with 10 and 5 now and
            // differences of 2 and -3 give one entry with 15 and -1.
            const auto known = std::ranges::find(sum, stat.type, &StoreManager::StatComparison::type);
            if (known == sum.end()) {
                sum.push_back(stat);
            } else {
                known->current += stat.current;
                known->difference += stat.difference;
            }
        }
    }
    return sum;
}
