/*
 * Sets a button's label and chooses the look for its state in OnFrame.
 */
#include "game/menus/MenuButton.h"

#include "engine/data/Type.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Text.h"

using namespace Engine;

ENGINE_TYPE(MenuButton)

void MenuButton::SetText(const std::string& text) {
    // Terms are cleared before the text is set, so the given text comes last.
    object().ForEach<LocalisedText>([](LocalisedText& label) { label.SetTerm({}); }, true);
    object().ForEach<Text>([&](Text& label) { label.text = text; }, true);
}

void MenuButton::SetActive(const SceneObject* look) {
    for (SceneObject* each : std::initializer_list<SceneObject*>{active, disabled, pressed})
        if (each) each->SetActive(each == look);
}

void MenuButton::OnFrame() {
    // Disabled goes before pressed. If the fitting look is missing, the others are hidden all the
    // same.
    SetActive(!button().canUse() ? disabled : button().isPressed() ? pressed : active);
}
