/*
 * Answers for any id what a screen needs to know: name, colour, pictures, and whether the player
 * wears the thing or can put it on. Money and experience are told apart by three fixed ids and
 * handled first; other ids are looked up with Item::Find, and the answer depends on whether the
 * item has a part, a garment or a decal. Nothing is cached, so answers follow the player's
 * equipment as it is at the moment of the call. Equip alone changes that equipment, and it relies
 * on CanEquip to rule out what does not fit.
 */
#include "game/showroom/Thing.h"

#include "engine/data/Enum.h"
#include "engine/data/Style.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartDecal.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/Item.h"
#include "game/economy/ItemColor.h"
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

}  // namespace

std::vector<Thing> Thing::Of(const Reward& reward) {
    std::vector<Thing> things;
    // Money and experience of zero or less are left out, while items are taken over with whatever
    // amount they have.
    for (const auto& [id, amount] :
         {std::pair(hard, reward.hard), {soft, reward.soft}, {experience, reward.xp}})
        if (amount > 0) things.push_back({id, amount});
    for (const auto& [id, amount] : reward.itemRewards) things.push_back({id, amount});
    return things;
}

bool Thing::isItem() const {
    return id != soft && id != hard && id != experience;
}

std::string Thing::kind() const {
    return Item::Find(id).kind();
}

std::string Thing::badge() const {
    const Item item = Item::Find(id);
    return item.part ? item.part->localizedRarityAndTier("white") : item.kind();
}

std::string Thing::name() const {
    // The three arguments stand for soft currency, hard currency and experience, in this order.
    if (id == soft) return Reward(amount, 0, 0).ToStringWithSpritesSoft();
    if (id == hard) return Reward(0, amount, 0).ToStringWithSpritesHard();
    if (id == experience) return Reward(0, 0, amount).ToStringWithSpritesXp();
    return StoreManager::GetItemNameLocalized(id);
}

bool Thing::isWorn() const {
    const Equipment& equipment = UserDataManager::Get<Equipment>().data;
    const Item item = Item::Find(id);
    if (item.part) return equipment.bike.GetPart(item.part->type) == item.part;
    if (item.garment) return equipment.rider.GetRiderGearDecal(item.garment->type) == item.garment;
    if (!item.decal) return false;
    const BikePart* part = equipment.bike.GetPart(item.decal->type);
    // A decal belongs to one part. It counts as worn only if the part that is now on the bike
    // carries it, not if it was put on another part of the same type.
    return part && equipment.GetOverrideBikePartDecal(part->id) == item.decal;
}

bool Thing::CanEquip() const {
    if (isWorn()) return false;
    const Item item = Item::Find(id);
    // Parts and garments have no further condition; an item that has neither of them nor a decal
    // cannot be put on.
    if (!item.decal) return item.part || item.garment;
    const BikePart* part = UserDataManager::Get<Equipment>().data.bike.GetPart(item.decal->type);
    return part && part->tier == item.tier;
}

void Thing::Equip() const {
    // This check also protects the lines below: it makes sure that a decal finds a part on the
    // bike, and that an item with neither part nor decal has a garment.
    if (!CanEquip()) return;
    auto& equipment = UserDataManager::Get<Equipment>();
    const Item item = Item::Find(id);
    if (item.part)
        equipment.data.EquipBikePart(*item.part);
    else if (item.decal)
        equipment.data.overrideBikePartDecal[equipment.data.bike.GetPart(item.decal->type)->id] = id;
    else if (const auto* set = SetOf(*item.garment))
        equipment.data.rider.SetFromRiderGearSet(*set);
    else
        equipment.data.rider.SetRiderGearDecal(item.garment->type, id);
    // One save covers all branches, after the change has been made.
    equipment.Save();
}

Colour Thing::ground() const {
    if (id == soft) return ColourOf("sunLip");
    if (id == hard) return ColourOf("lagoonLip");
    if (id == experience) return ColourOf("orange");
    const Item item = Item::Find(id);
    if (item.part) return ColourOf(StringExt::ToLower(Engine::NameOf(item.part->rarity)));
    // Garments share one colour, and whatever is left, such as a decal, gets the neutral one.
    return ColourOf(item.garment ? "lagoon" : "inkRaised");
}

std::string Thing::picture() const {
    if (id == soft) return PictureFor("brass-", amount, {200, 500, 1000});
    if (id == hard) return PictureFor("octane-", amount, {35, 80, 200});
    if (id == experience) return "Things/experience";
    return Item::Find(id).picture;
}

std::optional<BikePart> Thing::part() const {
    const Item item = Item::Find(id);
    if (item.part) return item.part->LookIn(UserDataManager::Get<Equipment>().data);
    // A decal cannot be shown alone, so a part of its type and tier wears it. A decal of tier 0 is
    // shown on a part of tier 1.
    const BikePart* wearer =
        item.decal ? BikePartManager::GetBikePartOfTypeAndTier(item.decal->type, std::max(item.tier, 1))
                   : nullptr;
    if (!wearer) return std::nullopt;
    // Works on a copy, so that the decal and the colour do not end up on the manager's part.
    BikePart shown = *wearer;
    shown.SetDecal(*item.decal);
    shown.dirtiness = 0;  // mud would hide it
    shown.surfaces[0].baseColor = ItemColorManager::GetColor("asphalt", Colour(0.5f, 0.5f, 0.5f));
    return shown;
}

// Parts and decals both go through part(), so a decal is filmed on its wearer. With an empty
// result the caller stays with picture().
std::optional<Engine::Promise<IconStudio::Icon>> Thing::Film() const {
    if (const auto shown = part())
        return BikePartIconRenderer::RenderIcon(*shown, BikePartIconRenderer::Size::Small);
    if (const RiderGearDecal* garment = Item::Find(id).garment) return GearIconRenderer::RenderIcon(*garment);
    return std::nullopt;
}

std::string Thing::colouredPicture() const {
    return Item::Find(id).color ? "Things/paint colour" : "";
}

Colour Thing::colour() const {
    const ItemColor* color = Item::Find(id).color;
    return color ? color->color : Colour::white;
}
