/*
 * Holds the index of one of several texts and shows that text in a label. A click opens a
 * ChoiceList, whose answer comes back through SetValue, the one place that calls onChange.
 * OnCreate doubles as the refresh of the label after each change.
 */
#include "engine/ui/DropDown.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/math/Quaternion.h"
#include "engine/ui/ChoiceList.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(DropDown, DropDownArrow)

void DropDown::OnCreate() {
    if (label && current < std::ssize(choices)) label->text = choices[static_cast<size_t>(current)];
}

void DropDown::SetValue(int value) {
    // Of three choices, 7 becomes 2 and -1 becomes 0. With none the upper bound is held at 0, as
    // clamp needs it no lower than the lower one.
    value = std::clamp(value, 0, std::max(static_cast<int>(choices.size()) - 1, 0));
    if (value == current) return;
    current = value;
    OnCreate();
    onChange(current);
}

void DropDown::SetChoices(std::vector<std::string> newChoices) {
    choices = std::move(newChoices);
    current = 0;
    OnCreate();
}

bool DropDown::isOpen() const {
    return list;
}

void DropDown::OnHide() {
    Control::OnHide();
    // An open list would otherwise outlast the control that it answers to.
    if (list) list->object().Remove();
}

void DropDown::OnClick(const PointerEvent&) {
    if (!canUse() || isOpen()) return;
    list = ChoiceList::Open(object().FindOrAdd<Rectangle>(), choices, current);
    list->onChosen.Add(*this, [this](int chosen) { SetValue(chosen); });
    NoteUse();
}

void DropDownArrow::OnFrame() {
    const DropDown* dropDown = object().FindInParents<DropDown>();
    const bool isUp = dropDown && (dropDown->isOpen() || dropDown->isPressed());
    object().transform.SetLocalRotation(FromEulerAngles({0, 0, isUp ? 180 : 0}));
}

}  // namespace Engine
