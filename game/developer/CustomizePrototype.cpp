/*
 * Tries colours and decals on a copy of the player's bike parts, without writing anything back to
 * the user data. ShowPart is the hub: it chooses a part, shows the bike and builds the rows for
 * that part. Their callbacks change the copy in place and call ShowBike; to undo a choice they
 * look up the part's original values.
 */
#include "game/developer/CustomizePrototype.h"

#include "engine/data/Enum.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/records/Equipment.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/showroom/MenuBackground.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Equipment;

ENGINE_TYPE(CustomizePrototype)

void CustomizePrototype::BeforeEnter() {
    // Taken once, so trial changes outlast leaving the menu. ShowPart needs at least one part.
    if (parts.empty()) parts = BikeGraphicsComposer::PartsOf(UserDataManager::Get<Equipment>().data);
    ShowPart(currentPartIndex);
}

void CustomizePrototype::ShowBike() const {
    MenuBackground& stage = MenuBackground::Load();
    stage.ShowBikePart(parts[currentPartIndex].type, {.right = 680});
    stage.Show(parts);
}

void CustomizePrototype::ShowPart(size_t index) {
    // Set first, because the bike and the rows below are all made for the part at this index.
    currentPartIndex = index;
    ShowBike();
    list->Clear();
    std::vector<std::string> names;
    for (const BikePart& part : parts) names.emplace_back(NameOf(part.type));
    list->AddAlternative("", "Part", names, static_cast<int>(index),
                         [this](int chosen) { ShowPart(static_cast<size_t>(chosen)); });
    list->AddAction("", "Next part", [this] { ShowPart((currentPartIndex + 1) % parts.size()); });
    // The size is added before 1 is taken away because the index is unsigned: from part 0 of 5 it
    // goes to 4, not below zero.
    list->AddAction("", "Previous part",
                    [this] { ShowPart((currentPartIndex + parts.size() - 1) % parts.size()); });
    AddColour("Colour", [](BikePart& part) -> Colour& { return part.surfaces[0].baseColor; });
    // Without this test the row would reach for a surface that a part with one surface lacks.
    if (currentPart().numSurfaces() > 1)
        AddColour("Second colour", [](BikePart& part) -> Colour& { return part.surfaces[1].baseColor; });
    AddDecals();
}

// A part that the tables do not know counts as its own original, so "Its own" then leaves it as it
// is.
BikePart CustomizePrototype::originalPart() const {
    const BikePart& part = parts[currentPartIndex];
    const BikePart* original = BikePartManager::GetBikePart(part.id);
    return original ? *original : part;
}

// The accessor is used on the current part and on a copy of the original, so one method serves all
// colour rows. The row finds its choice by comparing colour values; a colour outside the list
// shows as "Its own".
void CustomizePrototype::AddColour(const std::string& name, Colour& (*colourOf)(BikePart&)) {
    const auto& colours = ItemColorManager::allColors();
    const auto chosen = std::ranges::find(colours, colourOf(currentPart()), &ItemColor::color);
    const std::string id = chosen == colours.end() ? "" : chosen->id;
    list->AddColour(name, "Its own", id, [this, colourOf](const std::string& newId) {
        BikePart original = originalPart();
        colourOf(currentPart()) = ItemColorManager::GetColor(newId, colourOf(original));
        ShowBike();
    });
}

void CustomizePrototype::AddDecals() {
    const std::vector<const BikePartDecal*> decals = BikePartManager::allPartDecals().Where(
        [this](const BikePartDecal& decal) { return decal.type == currentPart().type; });
    if (decals.empty()) return;
    std::vector<std::string> names{"Its own"};
    int chosen = 0;
    for (const BikePartDecal* decal : decals) {
        // Taken before the name is added, so the size is the place it is about to get: 1 for the
        // first decal, after "Its own".
        if (decal->textures[0] == currentPart().surfaces[0].decal) chosen = static_cast<int>(names.size());
        names.push_back(decal->name);
    }
    list->AddAlternative("", "Decal", names, chosen, [this, decals](int index) {
        const BikePart original = originalPart();
        // Choice 0 restores the original decals, and choice 1 is decals[0]. A decal needs a
        // texture for each surface of the original part.
        for (size_t i = 0; i < original.surfaces.size(); ++i)
            currentPart().surfaces[i].decal =
                index > 0 ? decals[static_cast<size_t>(index - 1)]->textures[i] : original.surfaces[i].decal;
        ShowBike();
    });
    AddColour("Its colour", [](BikePart& part) -> Colour& { return part.decalColor; });
}
