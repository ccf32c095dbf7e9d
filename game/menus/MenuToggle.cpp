/*
 * Shows one list of objects and hides the other whenever the Toggle it finds changes.
 */
#include "game/menus/MenuToggle.h"

#include "engine/data/Type.h"
#include "engine/ui/Toggle.h"

using namespace Engine;

ENGINE_TYPE(MenuToggle)

void MenuToggle::OnCreate() {
    Toggle& toggle = *object().Find<Toggle>();
    toggle.onChange.Add(*this, [this](bool isOn) { Set(isOn); });
    // onChange tells only of later changes, so the first state is applied here.
    Set(toggle.isOn());
}

void MenuToggle::Set(bool isOn) {
    for (SceneObject* shown : on) shown->SetActive(isOn);
    for (SceneObject* shown : off) shown->SetActive(!isOn);
}
