#pragma once

#include "engine/ui/Control.h"

#include <string>
#include <vector>

namespace Engine {

class ChoiceList;
class Text;

/// One of several texts, chosen from a list that opens over everything else on the canvas.
class DropDown : public Control {
public:
    Ref<Text> label;  ///< shows the choice
    std::vector<std::string> choices;
    Event<int> onChange;  ///< only when it really changes, also from code

    int value() const { return current; }  ///< the index of the choice
    /// Other texts, of which the first is the choice, without a word to anybody.
    void SetChoices(std::vector<std::string> newChoices);
    void SetValue(int value);
    bool isOpen() const;

    void OnCreate() override;
    void OnHide() override;
    void OnClick(const PointerEvent& event) override;

    ENGINE_DESCRIBE(DropDown, (Control), label, choices, onChange, SetValue)

private:
    int current = 0;
    Ref<ChoiceList> list;
};

/// The arrow of a drop-down, which turns up while its list is open.
class DropDownArrow : public Component {
public:
    void OnFrame() override;

    ENGINE_DESCRIBE(DropDownArrow, (Component))
};

}  // namespace Engine
