/*
 * Keeps the catalogue of colours that Load fills from the design table and the other functions
 * search. Load builds a new catalogue aside and puts it in place only when the whole table has
 * been read, so a faulty line leaves the earlier contents as they were.
 */
#include "game/economy/ItemColorManager.h"

#include "engine/core/PerRun.h"

namespace ItemColorManager {
namespace {
Engine::PerRun<Catalogue<ItemColor>> catalogue;
}

Engine::Promise<> Load(Engine::Component& listener) {
    Catalogue<ItemColor> colors;
    std::vector<DesignTable> tables{{"Bike - Colors.csv", 5, 2, [&](CSVReaderStreamingAssets& line) {
                                         ItemColor color{.tier = line.At("Grade").GetNextInt(0)};
                                         color.name = line.At("Name").GetNextString();
                                         // An empty or repeated id raises an error here, before
                                         // the colour is added.
                                         color.id = colors.NewId(line.At("Id").GetNextString());
                                         color.color = line.At("Colour").GetNextColor();
                                         color.localizationKey = line.At("Text").GetNextLocalizationKey();
                                         colors.Add(std::move(color));
                                     }}};
    co_await DesignTable::Read(listener, std::move(tables));
    *catalogue = std::move(colors);
}

const Catalogue<ItemColor>& allColors() {
    return *catalogue;
}

// The pointer leads into the catalogue, so it does not outlive a later Load.
const ItemColor* GetItemColor(std::string_view id) {
    return catalogue->Find(id);
}

Engine::Colour GetColor(std::string_view id, const Engine::Colour& defaultColor) {
    const ItemColor* color = GetItemColor(id);
    return color ? color->color : defaultColor;
}

}  // namespace ItemColorManager
