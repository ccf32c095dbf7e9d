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
    if (parts.empty()) parts = BikeGraphicsComposer::PartsOf(UserDataManager::Get<Equipment>().data);
    ShowPart(currentPartIndex);
}

void CustomizePrototype::ShowBike() const {
    MenuBackground& stage = MenuBackground::Load();
    stage.ShowBikePart(parts[currentPartIndex].type, {.right = 680});
    stage.Show(parts);
}

void CustomizePrototype::ShowPart(size_t index) {
    currentPartIndex = index;
    ShowBike();
    list->Clear();
    std::vector<std::string> names;
    for (const BikePart& part : parts) names.emplace_back(NameOf(part.type));
    list->AddAlternative("", "Part", names, static_cast<int>(index),
                         [this](int chosen) { ShowPart(static_cast<size_t>(chosen)); });
    list->AddAction("", "Next part", [this] { ShowPart((currentPartIndex + 1) % parts.size()); });
    list->AddAction("", "Previous part",
                    [this] { ShowPart((currentPartIndex + parts.size() - 1) % parts.size()); });
    const BikePart& part = currentPart();
    AddColour("Colour", &BikePart::baseDiffuseColor0);
    if (part.GetTextureIndexForMesh(part.numMeshes() - 1) > 0)
        AddColour("Second colour", &BikePart::baseDiffuseColor1);
    AddDecals();
}

void CustomizePrototype::AddColour(const std::string& name, Colour BikePart::*colour) {
    const auto& colours = ItemColorManager::allColors();
    const auto chosen = std::ranges::find(colours, currentPart().*colour, &ItemColor::color);
    const std::string id = chosen == colours.end() ? "" : chosen->id;
    list->AddColour(name, "Its own", id, [this, colour](const std::string& newId) {
        const BikePart* original = BikePartManager::GetBikePart(currentPart().id);
        currentPart().*colour =
            ItemColorManager::GetColor(newId, original ? original->*colour : Colour::white);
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
        if (decal->decalDiffuse0 == currentPart().decalDiffuse0) chosen = static_cast<int>(names.size());
        names.push_back(decal->name);
    }
    list->AddAlternative("", "Decal", names, chosen, [this, decals](int index) {
        BikePart& part = currentPart();
        const BikePart* original = BikePartManager::GetBikePart(part.id);
        if (index > 0) {
            part.SetDecal(*decals[static_cast<size_t>(index - 1)]);
        } else if (original) {
            part.decalDiffuse0 = original->decalDiffuse0;
            part.decalDiffuse1 = original->decalDiffuse1;
        }
        ShowBike();
    });
    AddColour("Its colour", &BikePart::decalDiffuseColor);
}
