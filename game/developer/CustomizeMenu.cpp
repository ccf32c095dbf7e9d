/*
 * Edits one outfit, held in currentVariation, through rows that are built from it. A row's
 * callback writes to the chosen garment, or to all when currentPart is empty, and Change then
 * redraws the rider. Where a callback alters values that other rows show, it also calls ShowRows
 * to build them again. The parts run parallel to RiderGearManager::garments(), and both creating
 * and reading an outfit keep the two equally long, since the same index is used for both.
 */
#include "game/developer/CustomizeMenu.h"

#include "engine/core/Application.h"
#include "engine/data/Enum.h"
#include "engine/data/Type.h"
#include "game/backend/GamePaths.h"
#include "game/developer/LoadOutfitPopup.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/showroom/MenuBackground.h"

#include <algorithm>
#include <stdexcept>

using namespace Engine;

ENGINE_TYPE(CustomizeMenu)

namespace {

// The rows use positions in this list. No pattern comes first because IndexOf falls back to 0 for
// a name it does not find.
const std::vector<std::string> patterns{
    SkinVariation::Part::noPattern, "stripes", "checks", "dots", "zigzag", "stars"};

// Position of a name for a row of choices: "dots" in the patterns gives 3, an unknown name gives
// 0.
int IndexOf(const std::vector<std::string>& names, const std::string& name) {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? 0 : static_cast<int>(found - names.begin());
}

Utils::Path folder() {
    return GamePaths::savePath().AppendDir("Outfits");
}

// --- What chance can change

template <class Values>
auto Any(const Values& values) {
    const auto count = static_cast<int>(values.size());
    return *(values.begin() + Application::Current().random.Int(0, count));
}

// No pattern is among the choices, so this may also take a pattern away.
void ShufflePattern(SkinVariation::Part& part) {
    part.pattern = Any(patterns);
}

void ShuffleColours(SkinVariation::Part& part) {
    const auto& colours = ItemColorManager::allColors();
    if (colours.empty()) return;
    // The three are drawn independently and may come out the same.
    for (std::string* colour : {&part.primaryColor, &part.secondaryColor, &part.patternColor})
        *colour = Any(colours).id;
}

// Width and height are drawn apart, so the pattern may come out stretched.
void ShufflePlace(SkinVariation::Part& part) {
    Random& random = Application::Current().random;
    part.patternOffset = {random.Float(), random.Float()};
    part.patternScale = {random.Float(), random.Float()};
    part.patternRotation = random.Float();
}

void ShuffleEdges(SkinVariation::Part& part) {
    part.patternWrapModeU = Any(ValuesOf<SkinVariation::WrapMode>());
    part.patternWrapModeV = Any(ValuesOf<SkinVariation::WrapMode>());
}

void ShuffleAll(SkinVariation::Part& part) {
    for (const auto shuffle : {ShufflePattern, ShuffleColours, ShufflePlace, ShuffleEdges}) shuffle(part);
}

}  // namespace

// Saving and loading both come through here, so a name leads to the same file in both directions.
Utils::Path CustomizeMenu::FileOf(const std::string& variationName) {
    return folder().WithFileName(Utils::PathUtil::FileNameOf(variationName) + ".json");
}

std::vector<Utils::Path> CustomizeMenu::KeptFiles() {
    std::vector<Utils::Path> files;
    std::error_code noneYet;
    // With the error code, a folder that does not exist yet gives an empty loop instead of an
    // exception.
    for (const auto& file : std::filesystem::directory_iterator(folder().dir, noneYet))
        if (file.path().extension() == ".json") files.push_back(Utils::Path::FromFilepath(file.path()));
    // A directory is listed in no particular order.
    std::ranges::sort(files, {}, &Utils::Path::filename);
    return files;
}

Promise<SkinVariation> CustomizeMenu::ReadVariation(Component& listener, const Utils::Path& file) {
    return Utils::FileUtil::LoadJsonFile<SkinVariation>(listener, file).Then([](SkinVariation variation) {
        // A file may hold another number of parts than there are garments now. With 4 parts for 5
        // garments, one default part is added; surplus parts are dropped. Without this, indexing
        // by garment could run past the end.
        variation.parts.resize(RiderGearManager::garments().size());
        return variation;
    });
}

void CustomizeMenu::BeforeEnter() {
    // Only an empty menu starts from the default set, so work in progress is still there on the
    // next entry. It must come before ShowRows, which reads the parts.
    if (currentVariation.parts.empty()) CreateNewVariation(RiderGearSet::defaultId);
    ShowRows();
}

// Replaces the whole outfit, so name and rarity go back to their defaults too. The rows are left
// as they are; callers rebuild them.
void CustomizeMenu::CreateNewVariation(const std::string& skinBase) {
    currentVariation = {.skinBase = skinBase};
    const RiderGearSet* base = RiderGearManager::GetRiderGearSet(skinBase);
    for (const RiderGearType type : RiderGearManager::garments()) {
        Part& part = currentVariation.parts.emplace_back();
        // An unknown set still gets a part for each garment, with default colours, so that the
        // indices stay valid.
        if (!base) continue;
        part.primaryColor = base->GetColor0(type);
        part.secondaryColor = base->GetColor1(type);
    }
    ShowRider();
}

// Failure can come in two ways: at once, as an exception for an unusable name, or later through
// the promise. Both end in the same popup, and tell is copied into the callback because that may
// run after this method has returned.
void CustomizeMenu::SaveVariation() {
    const auto tell = [](const std::string& why) { GenericErrorPopup::Open()->Init("NOT SAVED", why); };
    try {
        Utils::FileUtil::SaveJsonFile(FileOf(currentVariation.variationName), currentVariation)
            .Fail(*this, [tell](const Failure& failure) { tell(failure.message); });
    } catch (const std::invalid_argument&) {
        tell("It needs a name that a file can have");
    }
}

// The outfit on screen is replaced only when reading succeeds; after a failure it stays as it was.
// The chosen garment is kept in either case.
void CustomizeMenu::LoadVariation(const std::string& variationName) {
    ReadVariation(*this, FileOf(variationName))
        .Done(*this,
              [this](const SkinVariation& variation) {
                  currentVariation = variation;
                  ShowRows();
                  ShowRider();
              })
        .Fail(*this,
              [](const Failure& failure) { GenericErrorPopup::Open()->Init("NOT LOADED", failure.message); });
}

void CustomizeMenu::ShowRider() const {
    MenuBackground& stage = MenuBackground::Load();
    stage.ShowGear(currentPart ? RiderGearManager::garments()[*currentPart] : RiderGearType::Set,
                   {.right = 680});
    stage.Show(currentVariation, isMale);
}

void CustomizeMenu::Change(const std::function<void(Part&)>& change) {
    // With no garment chosen, value_or(i) equals i on each round and all parts change; with
    // garment 2 chosen, only part 2 does.
    for (size_t i = 0; i < currentVariation.parts.size(); ++i)
        if (currentPart.value_or(i) == i) change(currentVariation.parts[i]);
    ShowRider();
}

// --- The rows

void CustomizeMenu::ShowRows() {
    list->Clear();
    std::vector<std::string> garments{"All"};
    for (const RiderGearType type : RiderGearManager::garments()) garments.push_back(NameOf(type));
    // "All" takes place 0, which moves the garments up by one: choice 3 means currentPart 2, and
    // choice 0 empties it.
    list->AddAlternative(
        "", "Garment", garments, currentPart ? static_cast<int>(*currentPart) + 1 : 0, [this](int index) {
            currentPart = index ? std::optional(static_cast<size_t>(index - 1)) : std::nullopt;
            ShowRows();
            ShowRider();
        });
    AddPartRows();
    AddVariationRows();
}

// With "All" chosen the rows show the values of the first garment, but a change still goes to all
// of them.
void CustomizeMenu::AddPartRows() {
    AddColour("Colour 1", &Part::primaryColor);
    AddColour("Colour 2", &Part::secondaryColor);
    list->AddAlternative("", "Pattern", patterns, IndexOf(patterns, shownPart().pattern), [this](int index) {
        Change([&](Part& part) { part.pattern = patterns[static_cast<size_t>(index)]; });
    });
    AddColour("Its colour", &Part::patternColor);
    // One accessor serves both to read the value shown and to write the new one. It takes a Part
    // that can be changed, hence the local copy of the shown part.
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
    AddCopy();
    AddWrapMode("Edges x", &Part::patternWrapModeU);
    AddWrapMode("Edges y", &Part::patternWrapModeV);
    AddSurprises();
}

void CustomizeMenu::AddColour(const std::string& name, std::string Part::*colour) {
    list->AddColour(name, "White", shownPart().*colour, [this, colour](const std::string& id) {
        Change([&](Part& part) { part.*colour = id; });
    });
}

// The place in the row and the enum value are cast into each other, so the modes must be numbered
// from 0 without gaps, in the order of ValuesOf.
void CustomizeMenu::AddWrapMode(const std::string& name, SkinVariation::WrapMode Part::*mode) {
    std::vector<std::string> names;
    for (const auto value : ValuesOf<SkinVariation::WrapMode>()) names.emplace_back(NameOf(value));
    list->AddAlternative("", name, names, static_cast<int>(shownPart().*mode), [this, mode](int index) {
        Change([&](Part& part) { part.*mode = static_cast<SkinVariation::WrapMode>(index); });
    });
}

void CustomizeMenu::AddCopy() {
    std::vector<std::string> names{"Choose..."};
    // Runs parallel to the names, with an unused entry for "Choose...". With garment 1 chosen out
    // of four, it holds 0, 0, 2, 3, so choice 2 copies from garment 2.
    std::vector<size_t> sources{0};
    for (size_t i = 0; i < currentVariation.parts.size(); ++i) {
        // An empty currentPart equals no index, so with "All" chosen each garment is offered as a
        // source.
        if (i == currentPart) continue;
        names.push_back(NameOf(RiderGearManager::garments()[i]));
        sources.push_back(i);
    }
    list->AddAlternative("", "Place it as on", names, 0, [this, sources](int index) {
        if (index == 0) return;
        // A copy, because Change may write to the source part itself while it goes through them
        // all.
        const Part source = currentVariation.parts[sources[static_cast<size_t>(index)]];
        Change([&](Part& part) {
            part.patternOffset = source.patternOffset;
            part.patternScale = source.patternScale;
            part.patternRotation = source.patternRotation;
        });
        // Brings the sliders up to date and sets this row back to "Choose...".
        ShowRows();
    });
}

void CustomizeMenu::AddSurprises() {
    const std::initializer_list<std::pair<const char*, void (*)(Part&)>> surprises{
        {"Surprise me", ShuffleAll},
        {"Another pattern", ShufflePattern},
        {"Other colours", ShuffleColours},
        {"Another place for it", ShufflePlace},
        {"Other edges", ShuffleEdges}};
    for (const auto& [name, shuffle] : surprises)
        list->AddAction("", name, [this, shuffle] {
            // Change calls the function once per part, so with "All" chosen each garment gets a
            // draw of its own.
            Change(shuffle);
            ShowRows();
        });
}

void CustomizeMenu::AddVariationRows() {
    list->AddBoolean("", "Woman", !isMale, [this](bool isWoman) {
        isMale = !isWoman;
        ShowRider();
    });
    // The names shown and the ids behind them share their positions, so both lists need an entry
    // for the heading.
    std::vector<std::string> names{"New from..."}, ids{""};
    for (const RiderGearSet& set : RiderGearManager::allRiderGearSets()) {
        names.push_back(set.name);
        ids.push_back(set.id);
    }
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
    list->AddAction("", "Save under this name", [this] { SaveVariation(); });
    list->AddAction("", "Open another one", [this] {
        // The popup may answer after this menu is gone, hence the Ref and the test.
        LoadOutfitPopup::Open()->Init([menu = Ref(*this)](const std::string& name) {
            if (menu) menu->LoadVariation(name);
        });
    });
}
