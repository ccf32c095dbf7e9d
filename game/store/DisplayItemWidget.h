#pragma once

#include "engine/ui/LocalisedText.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"
#include "game/showroom/StatComparison.h"
#include "game/showroom/ThingPicture.h"

/// Something that the player has just got, with a button to wear it or to say that he has seen it.
class DisplayItemWidget : public Engine::Component {
public:
    Engine::Ref<ThingPicture> picture;
    Engine::Ref<Engine::Text> kindLabel, nameLabel;
    Engine::Ref<Engine::Rectangle> top, words;  ///< what the picture and the labels lie on
    Engine::Ref<StatComparison> statComparison;
    Engine::Ref<Engine::SceneObject> equipButton, equipped;
    Engine::Ref<Engine::LocalisedText> equipButtonText, equippedText;
    Engine::Ref<Engine::SceneObject> duplicate;
    Engine::Ref<Engine::Text> duplicateLabel;

    /// Whoever had the thing before also got this much soft currency; 0 for something new.
    void Init(const Thing& newThing, int compensation = 0);
    /// Whether the button puts it on. What the player wears already he can only take.
    bool canEquip() const { return thing.CanEquip(); }
    /// Whether the button has been pressed.
    bool isTaken() const { return wasTaken; }
    void OnClickEquip();

    void OnFrame() override;

    ENGINE_DESCRIBE(DisplayItemWidget, (Engine::Component), picture, kindLabel, nameLabel, top, words,
                    statComparison, equipButton, equipped, equipButtonText, equippedText, duplicate,
                    duplicateLabel, OnClickEquip)

private:
    Thing thing;
    bool isNewWear = false;  ///< it can be put on, and was not worn before
    bool wasTaken = false;
};
