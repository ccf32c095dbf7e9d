#pragma once

#include "engine/core/Promise.h"
#include "game/developer/DebugSettingsList.h"
#include "game/foundation/Path.h"
#include "game/graphics/SkinVariation.h"
#include "game/menus/Menu.h"

#include <optional>

/// Where designers try new outfits on a rider and keep them, each in a file of its own.
class CustomizeMenu : public Menu<CustomizeMenu> {
public:
    static Utils::Path FileOf(const std::string& variationName);
    /// In the order of their names.
    static std::vector<Utils::Path> KeptFiles();
    static Engine::Promise<SkinVariation> ReadVariation(Engine::Component& listener, const Utils::Path& file);

    Engine::Ref<DebugSettingsList> list;
    SkinVariation currentVariation;

    std::string localizedTitle() const override { return "OUTFITS"; }
    void BeforeEnter() override;

    /// The outfit of a set as players know it.
    void CreateNewVariation(const std::string& skinBase);
    /// Under the name of the variation, in place of an earlier one.
    void SaveVariation();
    void LoadVariation(const std::string& variationName);

    ENGINE_DESCRIBE(CustomizeMenu, (Menu), list)

private:
    using Part = SkinVariation::Part;

    void ShowRows();
    void AddVariationRows();
    void AddPartRows();
    void AddColour(const std::string& name, std::string Part::*colour);
    void AddWrapMode(const std::string& name, SkinVariation::WrapMode Part::*mode);
    /// Where the pattern of another garment lies.
    void AddCopy();
    void AddSurprises();
    /// Changes the chosen garment, or all of them.
    void Change(const std::function<void(Part&)>& change);
    void ShowRider() const;
    const Part& shownPart() const { return currentVariation.parts[currentPart.value_or(0)]; }

    std::optional<size_t> currentPart;  ///< that the rows are about; none for all
    bool isMale = true;
};
