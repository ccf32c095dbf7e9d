/*
 * Lists the kept outfits as rows with pictures and reports the name of the one that is clicked.
 * Init starts ShowAll without waiting for it; the files are read one after another, so the rows
 * appear bit by bit.
 */
#include "game/developer/LoadOutfitPopup.h"

#include "engine/core/Log.h"
#include "engine/data/Type.h"
#include "engine/ui/RichText.h"
#include "game/developer/CustomizeMenu.h"
#include "game/economy/RiderGearManager.h"
#include "game/showroom/GearIconRenderer.h"

using namespace Engine;

ENGINE_TYPE(LoadOutfitPopup)

namespace {

/// Its name in the colour of its rarity, and the set that it is made from.
std::string Describe(const SkinVariation& outfit) {
    // When the set is unknown, its id is shown in place of its name.
    const RiderGearSet* base = RiderGearManager::GetRiderGearSet(outfit.skinBase);
    return "<color=" + BikePartRarityTools::GetTextColor(outfit.rarity) + ">" +
           RichText::Literal(outfit.variationName) + "</color><br>" +
           RichText::Literal(base ? base->name : outfit.skinBase);
}

}  // namespace

void LoadOutfitPopup::Init(std::function<void(std::string)> onChosen) {
    ShowAll(std::move(onChosen));
}

Promise<> LoadOutfitPopup::ShowAll(std::function<void(std::string)> onChosen) {
    const std::vector<Utils::Path> files = CustomizeMenu::KeptFiles();
    noVariationsAvailable->SetActive(files.empty());
    for (const Utils::Path& file : files) {
        // Caught inside the loop, so one unreadable file costs only its own row. If just the icon
        // fails, the row stays without it.
        try {
            const SkinVariation outfit = co_await CustomizeMenu::ReadVariation(*this, file);
            // Copies the name, as the outfit is gone when the loop moves on.
            const auto choose = [this, name = outfit.variationName, onChosen] {
                onChosen(name);
                Close();
            };
            Picture& picture = list->AddPicture("", Describe(outfit), choose);
            const auto icon = GearIconRenderer::RenderIcon(outfit);
            picture.texture = co_await icon;
        } catch (const std::exception& error) {
            Log::Warning(*file.filename + " is no outfit: " + error.what());
        }
    }
}
