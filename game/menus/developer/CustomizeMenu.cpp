/*
 * Lets a developer put together an outfit, one part per garment, and keep it as a JSON file.
 * ShowRows builds the whole list from currentVariation and currentPart; the callbacks of the rows
 * write back into this state, and edits of parts go through Change, which also shows the rider
 * anew. Rows get their values when they are built, so code that replaces the state, such as
 * loading or Randomise, calls ShowRows again.
 */
#include "game/menus/developer/CustomizeMenu.h"

#include "engine/core/Application.h"
#include "engine/data/Enum.h"
#include "engine/data/Type.h"
#include "game/backend/GamePaths.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/scenes/MenuBackground.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(CustomizeMenu)

namespace {

const std::vector<std::string> patterns{
    SkinVariation::Part::noPattern, "stripes", "checks", "dots", "zigzag", "stars"};

// A name that is not in the list gives 0, the same as the first entry, so the lists begin with a
// neutral choice: no pattern, White or "New from...".
int IndexOf(const std::vector<std::string>& names, const std::string& name) {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? 0 : static_cast<int>(found - names.begin());
}

Utils::Path folder() {
    return GamePaths::savePath().AppendDir("Outfits");
}

std::vector<std::string> NamesOfKept() {
    std::vector<std::string> names;
    // With an error code the iterator does not throw when the folder is missing; it is at its end
    // at once and the list stays empty.
    std::error_code noneYet;
    for (const auto& file : std::filesystem::directory_iterator(folder().dir, noneYet))
        if (file.path().extension() == ".json") names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

}  // namespace

Utils::Path CustomizeMenu::FileOf(const std::string& variationName) {
    return folder().WithFileName(Utils::PathUtil::FileNameOf(variationName) + ".json");
}

void CustomizeMenu::BeforeEnter() {
    // An outfit that already has parts is kept, so entering again does not throw away edits.
    if (currentVariation.parts.empty()) CreateNewVariation(RiderGearSet::defaultId);
    ShowRows();
}

void CustomizeMenu::CreateNewVariation(const std::string& skinBase) {
    // Assigning a fresh value also resets the name, the rarity and whatever else is not given
    // here.
    currentVariation = {.skinBase = skinBase};
    const RiderGearSet* base = RiderGearManager::GetRiderGearSet(skinBase);
    for (const RiderGearType type : RiderGearManager::garments()) {
        Part& part = currentVariation.parts.emplace_back();
        // A set that is not found still gets one part per garment, with default colours, since
        // parts and garments share their indexes.
        if (!base) continue;
        part.primaryColor = base->GetColor0(type);
        part.secondaryColor = base->GetColor1(type);
    }
    ShowRider();
}

void CustomizeMenu::SaveVariation() {
    const Promise<> saved =
        Utils::FileUtil::SaveJsonFile(FileOf(currentVariation.variationName), currentVariation);
    saved.Fail(*this,
               [](const Failure& failure) { GenericErrorPopup::Open()->Init("NOT SAVED", failure.message); });
}

void CustomizeMenu::LoadVariation(const std::string& variationName) {
    Utils::FileUtil::LoadJsonFile<SkinVariation>(*this, FileOf(variationName))
        .Done(*this,
              [this](const SkinVariation& variation) {
                  currentVariation = variation;
                  // Parts are matched to garments by index, and a file may hold fewer or more of
                  // them. With 5 garments, 3 stored parts get 2 default ones added, and 6 lose the
                  // last.
                  currentVariation.parts.resize(RiderGearManager::garments().size());
                  ShowRows();
                  ShowRider();
              })
        .Fail(*this,
              [](const Failure& failure) { GenericErrorPopup::Open()->Init("NOT LOADED", failure.message); });
}

void CustomizeMenu::ShowRider() const {
    MenuBackground& stage = MenuBackground::Load();
    stage.ShowGear(currentPart ? RiderGearManager::garments()[*currentPart] : RiderGearType::Set);
    stage.Show(currentVariation, isMale);
}

void CustomizeMenu::Change(const std::function<void(Part&)>& change) {
    for (size_t i = 0; i < currentVariation.parts.size(); ++i)
        if (currentPart.value_or(i) == i) change(currentVariation.parts[i]);
    ShowRider();
}

// --- The rows

void CustomizeMenu::ShowRows() {
    list->Clear();
    std::vector<std::string> garments{"All"};
    for (const RiderGearType type : RiderGearManager::garments()) garments.push_back(NameOf(type));
    // "All" takes index 0, so garment 0 stands at 1 and garment 2 at 3; the callback takes the 1
    // off again.
    list->AddAlternative(
        "", "Garment", garments, currentPart ? static_cast<int>(*currentPart) + 1 : 0, [this](int index) {
            currentPart = index ? std::optional(static_cast<size_t>(index - 1)) : std::nullopt;
            ShowRows();
            ShowRider();
        });
    AddPartRows();
    AddVariationRows();
}

void CustomizeMenu::AddPartRows() {
    AddColour("Colour 1", &Part::primaryColor);
    AddColour("Colour 2", &Part::secondaryColor);
    list->AddAlternative("", "Pattern", patterns, IndexOf(patterns, shownPart().pattern), [this](int index) {
        Change([&](Part& part) { part.pattern = patterns[static_cast<size_t>(index)]; });
    });
    AddColour("Its colour", &Part::patternColor);
    // One accessor serves both ways: it reads the start value and later gives the reference to
    // write to. It needs a part that can be changed, hence the copy in shown.
    const auto add = [this](const std::string& name, auto&& valueOf) {
        Part shown = shownPart();
        list->AddFloat("", name, 0, 1, valueOf(shown),
                       [this, valueOf](float value) { Change([&](Part& part) { valueOf(part) = value; }); });
    };
    add("Place x", [](Part& part) -> float& { return part.patternOffset.x; });
    add("Place y", [](Part& part) -> float& { return part.patternOffset.y; });
    add("Size x", [](Part& part) -> float& { return part.patternScale.x; });
    add("Size y", [](Part& part) -> float& { return part.patternScale.y; });
    add("Turn", [](Part& part) -> float& { return part.patternRotation; });
    AddWrapMode("Edges x", &Part::patternWrapModeU);
    AddWrapMode("Edges y", &Part::patternWrapModeV);
    list->AddAction("", "Surprise me", [this] { Randomise(); });
}

void CustomizeMenu::AddColour(const std::string& name, std::string Part::*colour) {
    // names and ids run in step, so the index of a chosen name finds its id. An unknown id shows
    // as White too, but stays in the part until another colour is picked.
    std::vector<std::string> names{"White"}, ids{""};
    for (const ItemColor& known : ItemColorManager::allColors()) {
        names.push_back(known.name);
        ids.push_back(known.id);
    }
    const int chosen = IndexOf(ids, shownPart().*colour);
    list->AddAlternative("", name, names, chosen, [this, colour, ids](int index) {
        Change([&](Part& part) { part.*colour = ids[static_cast<size_t>(index)]; });
    });
}

void CustomizeMenu::AddWrapMode(const std::string& name, SkinVariation::WrapMode Part::*mode) {
    std::vector<std::string> names;
    for (const auto value : ValuesOf<SkinVariation::WrapMode>()) names.emplace_back(NameOf(value));
    // The index in the list and the enum value are taken as the same number, which needs values
    // that count up from 0 without gaps in the order of ValuesOf.
    list->AddAlternative("", name, names, static_cast<int>(shownPart().*mode), [this, mode](int index) {
        Change([&](Part& part) { part.*mode = static_cast<SkinVariation::WrapMode>(index); });
    });
}

void CustomizeMenu::Randomise() {
    Random& random = Application::Current().random;
    const auto colour = [&] {
        const auto& colours = ItemColorManager::allColors();
        return colours.empty()
                   ? ""
                   : colours[static_cast<size_t>(random.Int(0, static_cast<int>(colours.size())))].id;
    };
    Change([&](Part& part) {
        // This runs once per changed part, so with all garments chosen each gets its own values.
        // The whole part is replaced: fields that are not named here, such as the wrap modes,
        // return to their defaults.
        part = {.pattern = patterns[static_cast<size_t>(random.Int(0, static_cast<int>(patterns.size())))],
                .primaryColor = colour(),
                .secondaryColor = colour(),
                .patternColor = colour(),
                .patternOffset = {random.Float(), random.Float()},
                .patternScale = {random.Float(), random.Float()},
                .patternRotation = random.Float()};
    });
    ShowRows();
}

void CustomizeMenu::AddVariationRows() {
    list->AddBoolean("", "Woman", !isMale, [this](bool isWoman) {
        isMale = !isWoman;
        ShowRider();
    });
    std::vector<std::string> names{"New from..."}, ids{""};
    for (const RiderGearSet& set : RiderGearManager::allRiderGearSets()) {
        names.push_back(set.name);
        ids.push_back(set.id);
    }
    // Picking a set starts over: CreateNewVariation drops the edits, the name and the rarity, so
    // the rows are rebuilt to match.
    list->AddAlternative("", "Set", names, IndexOf(ids, currentVariation.skinBase), [this, ids](int index) {
        CreateNewVariation(ids[static_cast<size_t>(index)]);
        ShowRows();
    });
    std::vector<std::string> rarities;
    for (const auto rarity : ValuesOf<BikePartRarity>()) rarities.emplace_back(NameOf(rarity));
    list->AddAlternative("", "Rarity", rarities, static_cast<int>(currentVariation.rarity),
                         [this](int index) { currentVariation.rarity = static_cast<BikePartRarity>(index); });
    list->AddText("", "Name", currentVariation.variationName,
                  [this](const std::string& name) { currentVariation.variationName = name; });
    list->AddAction("", "Save under this name", [this] {
        // The name becomes the file name, so an outfit without one is refused before
        // SaveVariation.
        if (currentVariation.variationName.empty())
            GenericErrorPopup::Open()->Init("NOT SAVED", "It needs a name");
        else
            SaveVariation();
    });
    // The folder is read each time the rows are built. The callback keeps the same names, so an
    // index means the file that was listed, even if the folder has changed since.
    std::vector<std::string> kept = NamesOfKept();
    kept.insert(kept.begin(), "Open...");
    list->AddAlternative("", "Kept", kept, 0, [this, kept](int index) {
        if (index > 0) LoadVariation(kept[static_cast<size_t>(index)]);
    });
}
