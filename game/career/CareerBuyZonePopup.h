#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

class CareerMenu;
class CareerZoneButton;

/// Stands on the map over a closed zone, tells what opens it, and sells it.
class CareerBuyZonePopup : public Engine::Component, public Engine::BackTarget {
public:
    Engine::Ref<Engine::Rectangle> contentRoot;  ///< follows the zone's button
    Engine::Ref<Engine::Text> zoneLabel;
    // What is wanted: all tracks of the zone before, a level, money.
    std::vector<Engine::Ref<Engine::Text>> requirementLabels;
    std::vector<Engine::Ref<Engine::Picture>> requirementMarks;  ///< met or not
    Engine::Ref<Engine::Button> buyButton;

    void Show(int zoneNumber, CareerZoneButton& button, CareerMenu& menu);
    void Hide() { object().SetActive(false); }
    bool isShowing() const { return object().isActiveItself(); }

    void OnFrame() override;
    void OnBack() override { Hide(); }
    void OnClickBuyZone();
    void OnClickClose() { Hide(); }

    ENGINE_DESCRIBE(CareerBuyZonePopup, (Engine::Component), contentRoot, zoneLabel, requirementLabels,
                    requirementMarks, buyButton, OnClickBuyZone, OnClickClose)

private:
    void ShowRequirement(size_t index, const std::string& text, bool isMet) const;

    int zone = 0;
    Engine::Ref<CareerZoneButton> zoneButton;
    Engine::Ref<CareerMenu> careerMenu;
};
