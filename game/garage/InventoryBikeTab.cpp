/*
 * Runs the bike page of the garage, with one sub-tab for choosing parts and one for colours and
 * decals. Picked parts gather in selectedParts and are laid over the saved equipment for the
 * picture and the stats, until OnClickEquip writes them into the record. Colours and decals go
 * into the record at once, under the id of the part on show. ShowCategory rebuilds the lists, and
 * the clicks on parts and decals are row numbers in the vectors that it filled last.
 */
#include "game/garage/InventoryBikeTab.h"

#include "engine/data/Localisation.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePaint.h"
#include "game/economy/BikePartManager.h"
#include "game/garage/GarageLists.h"
#include "game/garage/GarageMenu.h"
#include "game/menus/AlertPopup.h"
#include "game/services/Analytics.h"
#include "game/showroom/MenuBackground.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Equipment;

ENGINE_TYPE(InventoryBikeTab)

namespace {

// In the order of their tabs.
constexpr std::array categoryTypes{BikePartType::Plastic,   BikePartType::Engine,  BikePartType::Ecu,
                                   BikePartType::HandleBar, BikePartType::Exhaust, BikePartType::Suspension,
                                   BikePartType::Wheels,    BikePartType::Tires};

auto& record() {
    return UserDataManager::Get<Equipment>();
}

bool HasTwoColors(BikePartType type) {
    return BikePaint::CountColors(type) == 2;
}

// What the lists and the stats cover.
MenuBackground::Panels PanelsOf(BikePartType type, bool isDesign) {
    // The parts sub-tab covers both sides of the picture, the design sub-tab only the right one,
    // and more of it when there is a second list of colours.
    if (!isDesign) return {.left = 358, .right = 504};
    return {.right = HasTwoColors(type) ? 704.f : 536.f};
}

}  // namespace

// Works on a copy, so that waiting parts can be drawn and measured without getting into the record
// that is saved.
Equipment InventoryBikeTab::visualEquipment() const {
    Equipment equipment = record().data;
    for (const auto& [type, part] : selectedParts) equipment.EquipBikePart(*part);
    return equipment;
}

// A waiting part goes before the equipped one. When none waits, the bike must have a part of the
// current type.
const BikePart& InventoryBikeTab::shownPart() const {
    const auto picked = selectedParts.find(currentPartType);
    return picked == selectedParts.end() ? *record().data.bike.GetPart(currentPartType) : *picked->second;
}

// --- Pages

void InventoryBikeTab::OnEnter() {
    OnChangeSubTab(subTabs->chosen());
}

// What waits goes on waiting while the player looks at something else, but the bike is seen as it is.
void InventoryBikeTab::OnLeave() {
    GarageMenu::Show(record().data);
}

void InventoryBikeTab::ShowEquipDialog(std::function<void()> callback) {
    // With nothing waiting there is nothing to ask, and the callback has run before this returns.
    if (selectedParts.empty()) return callback();
    AlertPopup::ShowNonLocalized(AlertPopup::Type::YesNoCancel, Localisation::Text("Menus/Garage/EquipTitle"),
                                 Localisation::Text("Menus/Garage/EquipMessage"),
                                 Localisation::Text("Menus/Garage/Equip"),
                                 Localisation::Text("Menus/Garage/Reset"))
        .Done(*this, [this, callback = std::move(callback)](AlertPopup::Button answer) {
            // Cancel drops the callback, so what was to follow, such as closing the menu, does not
            // happen. Yes equips first, so that the callback finds the parts in the record.
            if (answer == AlertPopup::Button::Cancel) return;
            if (answer == AlertPopup::Button::Yes) OnClickEquip();
            callback();
        });
}

void InventoryBikeTab::OnChangeSubTab(int) {
    ecuTab->SetActive(!isDesign());
    // A type without colours cannot be shown on the design sub-tab, which falls back to the
    // plastics. This must come before ShowCategory, which builds everything from currentPartType.
    if (isDesign() && BikePaint::CountColors(currentPartType) == 0) currentPartType = BikePartType::Plastic;
    ShowCategory();
}

void InventoryBikeTab::OnChangeCategory(int category) {
    currentPartType = categoryTypes[static_cast<size_t>(category)];
    ShowCategory();
}

void InventoryBikeTab::ShowCategory() {
    // The tab bar has to follow, because OnChangeSubTab may have put another type in place of the
    // one that was chosen there.
    categories->Choose(
        static_cast<int>(std::ranges::find(categoryTypes, currentPartType) - categoryTypes.begin()));
    MenuBackground::Load().ShowBikePart(currentPartType, PanelsOf(currentPartType, isDesign()));
    statsPanel->SetActive(!isDesign());
    partPanel->SetActive(!isDesign());
    colorPanel0->SetActive(isDesign());
    colorPanel1->SetActive(isDesign() && HasTwoColors(currentPartType));
    colorTitle0->SetTerm(HasTwoColors(currentPartType) ? "Menus/Garage/Colour1" : "Menus/Garage/Colour");
    decalPanel->SetActive(isDesign());
    if (isDesign()) {
        // The waiting part counts here too, so the player can colour a part before he equips it.
        const BikePart& part = shownPart();
        ShowColors(*colors0, record().data.overrideBikePartColor0, part.surfaces[0].baseColor);
        ShowColors(*colors1, record().data.overrideBikePartColor1, part.surfaces[1].baseColor);
        ShowDecals();
    } else {
        ShowParts();
    }
    UpdateBikeStats();
}

// --- Parts

void InventoryBikeTab::ShowParts() {
    // Kept in a member because OnClickBikePart looks up its row number here, and because the list
    // calls the function that fills its rows again later, when others come into view.
    ownedParts = BikePartManager::GetAllOwnedBikeParts(currentPartType);
    std::ranges::stable_sort(
        ownedParts, [](const BikePart* a, const BikePart* b) { return BikePart::CompareAscending(*a, *b); });
    const BikePart& equipped = *record().data.bike.GetPart(currentPartType);
    // The shown part is looked for by its address, not its value. If it is not among the owned
    // ones, the index equals the number of rows and no row is marked.
    parts->Show(static_cast<int>(ownedParts.size()),
                static_cast<int>(std::ranges::find(ownedParts, &shownPart()) - ownedParts.begin()),
                [this, &equipped](InventoryItem& item, int index) {
                    const BikePart& part = *ownedParts[static_cast<size_t>(index)];
                    const Thing thing{part.id};
                    item.picture->Show(thing);
                    item.kindLabel->text = thing.kind();
                    item.label->text = thing.name();
                    // Compared with the equipped part, even while another one waits.
                    item.stats->Init(StoreManager::CompareParts(part, equipped), part != equipped);
                });
}

void InventoryBikeTab::OnClickBikePart(int index) {
    const BikePart& part = *ownedParts[static_cast<size_t>(index)];
    // Picking the equipped part again takes back the one that waits for its place, so
    // selectedParts holds real changes only and can tell whether there is anything to equip.
    if (part == *record().data.bike.GetPart(part.type))
        selectedParts.erase(part.type);
    else
        selectedParts[part.type] = &part;
    UpdateBikeStats();
}

// The record is saved once, after the last part. The picks are cleared before ShowCategory, so
// that the rows compare with the new parts and the button disappears.
void InventoryBikeTab::OnClickEquip() {
    for (const auto& [type, part] : selectedParts) {
        record().data.EquipBikePart(*part);
        Analytics::InventoryEquipItem(part->id);
    }
    selectedParts.clear();
    record().Save();
    ShowCategory();
}

void InventoryBikeTab::UpdateBikeStats() {
    const Equipment shown = visualEquipment();
    const auto saved = record().data.bike.stats(), current = shown.bike.stats();
    using Stats = Equipment::Bike::Stats;
    // In the same order as statLabels and statArrows, which the loop below reads by the same
    // index.
    constexpr int Stats::*order[] = {&Stats::speed, &Stats::acceleration, &Stats::traction, &Stats::weight,
                                     &Stats::handling};
    for (size_t i = 0; i < std::size(order); ++i) {
        // A speed of 50 in the record and 53 with the waiting parts gives 3: the colour for a gain
        // and an upright arrow. With 47 it is -3, and the scale of -1 turns the same arrow over.
        // At 0 the arrow is hidden.
        const int difference = current.*order[i] - saved.*order[i];
        const Colour colour = Style::ColourOf(difference > 0   ? "lagoonLight"
                                              : difference < 0 ? "flame"
                                                               : "chalk");
        statLabels[i]->text = BikePart::ToMenuBikeStats(current.*order[i]);
        statLabels[i]->colour = statArrows[i]->colour = colour;
        statArrows[i]->object().SetActive(difference != 0);
        statArrows[i]->object().transform.SetLocalScale({1, difference > 0 ? 1.f : -1.f, 1});
    }
    // The button stays away on the design sub-tab even if parts wait; they are still kept and come
    // up again with the other sub-tab.
    equipButton->SetActive(!selectedParts.empty() && !isDesign());
    GarageMenu::Show(shown);
}

// --- Looks

void InventoryBikeTab::ShowColors(InventoryScroller& list, const Choices& choices, const Colour& original) {
    // Choices are stored by part id, so each part keeps its own colour when the player changes to
    // another and back. A part without an entry has its original colour.
    const auto chosen = choices.find(shownPart().id);
    GarageLists::ShowColors(list, chosen == choices.end() ? "" : chosen->second, original);
}

void InventoryBikeTab::ChooseColor(Choices Equipment::*choices, int index) {
    const std::string color = GarageLists::ColorAt(index);
    // The row of the original colour has no id. Erasing the entry, instead of storing an empty
    // one, is what ShowColors reads as the original.
    if (color.empty())
        (record().data.*choices).erase(shownPart().id);
    else
        (record().data.*choices)[shownPart().id] = color;
    Save();
}

void InventoryBikeTab::ShowDecals() {
    const BikePart& part = shownPart();
    fittingDecals = BikePartManager::allPartDecals().Owned();
    // Only decals that fit the shown part are left, so a row number is valid only for the part for
    // which the list was built.
    std::erase_if(fittingDecals, [&](const BikePartDecal* decal) { return !BikePaint::Fits(*decal, part); });
    const auto chosen = std::ranges::find(fittingDecals, record().data.GetOverrideBikePartDecal(part.id));
    // With 4 fitting decals there are 5 rows, and row 4 is the original look. A part with no
    // chosen decal among them gives the end of the vector, which is 4 as well, and so marks that
    // row.
    decals->Show(static_cast<int>(fittingDecals.size()) + 1, static_cast<int>(chosen - fittingDecals.begin()),
                 [this](InventoryItem& item, int index) {
                     const auto decal = static_cast<size_t>(index);
                     const bool isOriginal = decal == fittingDecals.size();
                     item.sign->object().SetActive(isOriginal);
                     item.SetBrand(isOriginal ? "" : fittingDecals[decal]->brand);
                     item.label->text = isOriginal
                                            ? Localisation::Text("Menus/Garage/Original")
                                            : Localisation::Text(fittingDecals[decal]->localizationKey);
                 });
}

void InventoryBikeTab::OnClickBikeDecal(int index) {
    auto& choices = record().data.overrideBikePartDecal;
    // A row behind the last decal is the original look, for which the entry is taken out.
    if (static_cast<size_t>(index) < fittingDecals.size())
        choices[shownPart().id] = fittingDecals[static_cast<size_t>(index)]->id;
    else
        choices.erase(shownPart().id);
    Save();
}

// The record goes out without the waiting parts, but the picture still shows them; drawing the
// record here would make them vanish from the bike while they are still picked.
void InventoryBikeTab::Save() {
    record().Save();
    GarageMenu::Show(visualEquipment());
}
