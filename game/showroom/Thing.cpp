#include "game/showroom/Thing.h"

#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/data/Style.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/Reward.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/StoreManager.h"
#include "game/economy/records/Equipment.h"
#include "game/foundation/StringExt.h"
#include "game/showroom/BikePartIconRenderer.h"
#include "game/showroom/GearIconRenderer.h"

#include <algorithm>

using Engine::Colour;
using Engine::Style::ColourOf;
using ZarvoNet::Qrux::UserData::Equipment;

namespace {

constexpr const char* soft = "soft_currency";
constexpr const char* hard = "hard_currency";
constexpr const char* experience = "xp_item";

// Of four pictures the one for an amount.
std::string PictureFor(const char* money, int amount, const std::array<int, 3>& steps) {
    const auto larger = std::ranges::upper_bound(steps, amount);
    return std::string("Things/") + money + std::to_string(larger - steps.begin() + 1);
}

// Some garments are worn as a whole set only; none for all others.
const RiderGearSet* SetOf(const RiderGearDecal& gear) {
    const auto sets = RiderGearManager::GetAllOwnedEquippableRiderGearSets();
    const auto set = std::ranges::find_if(sets, [&](const RiderGearSet* each) {
        return RiderGearManager::GetRiderGearSetDecal(*each, gear.type) == &gear;
    });
    return gear.isPartOfSet && set != sets.end() ? *set : nullptr;
}

template <class Type>
std::string IconOf(Type type) {
    return "Icons/" + StringExt::ToLower(Engine::NameOf(type));
}

}  // namespace

std::vector<Thing> Thing::Of(const Reward& reward) {
    std::vector<Thing> things;
    for (const auto& [id, amount] :
         {std::pair(hard, reward.hard), {soft, reward.soft}, {experience, reward.xp}})
        if (amount > 0) things.push_back({id, amount});
    for (const auto& [id, amount] : reward.itemRewards) things.push_back({id, amount});
    return things;
}

std::string Thing::SignOf(std::string_view brand) {
    std::string name = StringExt::ToLower(brand);
    std::ranges::replace(name, ' ', '_');
    return "Brands/" + name;
}

bool Thing::isItem() const {
    return id != soft && id != hard && id != experience;
}

std::string Thing::kind() const {
    if (!isItem()) return "";
    const std::string text = StoreManager::GetItemNameAndPrefixLocalized(id);
    return text.substr(0, text.find('\n') == text.npos ? 0 : text.find('\n'));
}

std::string Thing::badge() const {
    const BikePart* part = BikePartManager::GetBikePart(id);
    if (!part) return kind();
    return Engine::Localisation::Text("Store/" + Engine::NameOf(part->rarity) + "_Tier",
                                      {{"COLOR", "white"}, {"TIER", std::to_string(part->tier)}});
}

std::string Thing::name() const {
    if (id == soft) return Reward(amount, 0, 0).ToStringWithSpritesSoft();
    if (id == hard) return Reward(0, amount, 0).ToStringWithSpritesHard();
    if (id == experience) return Reward(0, 0, amount).ToStringWithSpritesXp();
    return StoreManager::GetItemNameLocalized(id);
}

bool Thing::CanEquip() const {
    if (const BikePartDecal* decal = BikePartManager::GetBikePartDecal(id)) {
        const BikePart* part = UserDataManager::Get<Equipment>().data.bike.GetPart(decal->type);
        return part && part->tier == decal->tier;
    }
    return BikePartManager::GetBikePart(id) || RiderGearManager::GetRiderGearDecal(id);
}

void Thing::Equip() const {
    if (!CanEquip()) return;
    auto& equipment = UserDataManager::Get<Equipment>();
    if (const BikePart* part = BikePartManager::GetBikePart(id))
        equipment.data.EquipBikePart(*part);
    else if (const BikePartDecal* decal = BikePartManager::GetBikePartDecal(id))
        equipment.data.overrideBikePartDecal[equipment.data.bike.GetPart(decal->type)->id] = id;
    else if (const RiderGearDecal& gear = *RiderGearManager::GetRiderGearDecal(id);
             const auto* set = SetOf(gear))
        equipment.data.rider.ChangeToSet(*set);
    else
        equipment.data.rider.SetRiderGearDecal(gear.type, id);
    equipment.Save();
}

Colour Thing::ground() const {
    if (id == soft) return ColourOf("sunLip");
    if (id == hard) return ColourOf("lagoonLip");
    if (id == experience) return ColourOf("orange");
    if (const BikePart* part = BikePartManager::GetBikePart(id))
        return ColourOf(StringExt::ToLower(Engine::NameOf(part->rarity)));
    return ColourOf(RiderGearManager::GetRiderGearDecal(id) ? "lagoon" : "inkRaised");
}

std::string Thing::picture() const {
    if (id == soft) return PictureFor("brass-", amount, {200, 500, 1000});
    if (id == hard) return PictureFor("octane-", amount, {35, 80, 200});
    if (id == experience) return "Things/experience";
    if (const BikePart* part = BikePartManager::GetBikePart(id))
        return part->type == BikePartType::Plastic ? "Icons/plastics" : IconOf(part->type);
    if (const RiderGearDecal* gear = RiderGearManager::GetRiderGearDecal(id)) return IconOf(gear->type);
    if (const BikePartDecal* decal = BikePartManager::GetBikePartDecal(id)) return SignOf(decal->brand);
    return ItemColorManager::GetItemColor(id) ? "Things/paint" : "Things/sticker";
}

std::optional<BikePart> Thing::part() const {
    const BikePart* part = BikePartManager::GetBikePart(id);
    return part ? std::optional(part->LookIn(UserDataManager::Get<Equipment>().data)) : std::nullopt;
}

std::optional<Engine::Promise<IconStudio::Icon>> Thing::Film() const {
    if (const auto shown = part())
        return BikePartIconRenderer::RenderIcon(*shown, BikePartIconRenderer::Size::Small);
    if (const RiderGearDecal* gear = RiderGearManager::GetRiderGearDecal(id))
        return GearIconRenderer::RenderIcon(*gear);
    return std::nullopt;
}

std::string Thing::colouredPicture() const {
    return ItemColorManager::GetItemColor(id) ? "Things/paint colour" : "";
}

Colour Thing::colour() const {
    return ItemColorManager::GetColor(id, Colour::white);
}
