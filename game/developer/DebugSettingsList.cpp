/*
 * Builds a list of labelled controls from templates, for menus that describe their settings row by
 * row. Each kind of row goes through AddRow, which asks GetRoot where it belongs and makes the
 * category if needed. The starting value is set before the caller's callback is added, so filling
 * a row does not count as a change by the user. Clear takes everything away, so that a menu can
 * build its rows anew.
 */
#include "game/developer/DebugSettingsList.h"

#include "engine/data/Format.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/economy/ItemColorManager.h"

#include <algorithm>
#include <cctype>

using namespace Engine;

ENGINE_TYPE(DebugSettingsList)

void DebugSettingsList::Clear() {
    object().RemoveChildren();
    // Goes together with the removal: the map refers to row holders that were among the children,
    // and new rows need new ones.
    categories.clear();
}

// Rows without a category lie directly in the list. Others are found by the name in lower case, so
// "Race" and "race" share one category, whose heading has the spelling that came first.
SceneObject& DebugSettingsList::GetRoot(const std::string& category) {
    if (category.empty()) return object();
    std::string key = category;
    // The character is taken as unsigned because tolower is undefined for negative values other
    // than EOF.
    std::ranges::transform(category, key.begin(), [](unsigned char c) { return std::tolower(c); });
    Ref<SceneObject>& rows = categories[key];
    if (!rows) {
        SceneObject& made = Resources::Load<Template>("Developer/Category")->Instantiate(&object());
        made.name = category;
        made.FindInChildren<Text>()->text = category;
        rows = made.FindChild("Rows");
        // The callback keeps a copy of the Ref, not a reference into the map, so clearing the map
        // does not leave it dangling. It must be made after rows has been assigned.
        made.FindInChildren<Button>()->onClick.Add([rows] { rows->SetActive(!rows->isActive()); });
    }
    return *rows;
}

// The template must have a child "Label" with a Text, and a T somewhere below it, since both are
// used without a test.
template <class T>
T& DebugSettingsList::AddRow(const std::string& category, const std::string& description,
                             const std::string& templateName) {
    SceneObject& row =
        Resources::Load<Template>("Developer/" + templateName)->Instantiate(&GetRoot(category));
    row.name = description;
    row.FindChild("Label")->Find<Text>()->text = description;
    return *row.FindInChildren<T>(true);  // its category may be closed
}

void DebugSettingsList::AddAction(const std::string& category, const std::string& description,
                                  std::function<void()> onClicked) {
    AddRow<Button>(category, description, "Action").onClick.Add(std::move(onClicked));
}

// The whole row is a button; the picture inside is handed back so that the caller can fill it.
Picture& DebugSettingsList::AddPicture(const std::string& category, const std::string& description,
                                       std::function<void()> onClicked) {
    auto& control = AddRow<Button>(category, description, "Picture");
    control.onClick.Add(std::move(onClicked));
    return *control.object().FindChild("Picture")->Find<Picture>();
}

void DebugSettingsList::AddAlternative(const std::string& category, const std::string& description,
                                       std::vector<std::string> alternatives, int selected,
                                       std::function<void(int)> onChanged) {
    auto& control = AddRow<DropDown>(category, description, "Alternative");
    control.SetChoices(std::move(alternatives));
    control.SetValue(selected);
    control.onChange.Add(std::move(onChanged));
}

void DebugSettingsList::AddColour(const std::string& description, const std::string& first,
                                  const std::string& selected, std::function<void(std::string)> onChanged) {
    // The extra first choice has an empty id, and both lists share their positions: choice 2
    // reports the id of the second colour. A selected id that is not found shows the first choice.
    std::vector<std::string> names{first}, ids{""};
    for (const ItemColor& colour : ItemColorManager::allColors()) {
        names.push_back(colour.name);
        ids.push_back(colour.id);
    }
    const auto found = std::ranges::find(ids, selected);
    AddAlternative("", description, names, found == ids.end() ? 0 : static_cast<int>(found - ids.begin()),
                   [ids, onChanged](int index) { onChanged(ids[static_cast<size_t>(index)]); });
}

void DebugSettingsList::AddBoolean(const std::string& category, const std::string& description,
                                   bool isSelected, std::function<void(bool)> onChanged) {
    auto& control = AddRow<Toggle>(category, description, "Boolean");
    control.SetOn(isSelected);
    control.onChange.Add(std::move(onChanged));
}

Slider& DebugSettingsList::AddSlider(const std::string& category, const std::string& description, float least,
                                     float most, float value, bool isWhole,
                                     std::function<void(float)> onChanged) {
    auto& control = AddRow<Slider>(category, description, "Number");
    // The number stands beside the slider, not within it, so it is looked up from the slider's
    // parent.
    Text& valueText = *control.object().parent()->FindChild("Value")->Find<Text>();
    // A whole 3 is shown as "3", a fraction of 0.5 as "0.500".
    const auto show = [&valueText, isWhole](float shown) {
        valueText.text = isWhole ? std::to_string(static_cast<int>(shown)) : Format("{0:0.000}", shown);
    };
    control.least = least;
    control.most = most;
    control.isWhole = isWhole;
    // Range and rounding are set before the value, so that the slider takes it by its own rules
    // and not by those of the template.
    control.SetValue(value);
    // Reads the value back, so the text shows what the slider holds even if that differs from what
    // was asked for.
    show(control.value());
    control.onChange.Add(std::move(onChanged));
    control.onChange.Add(show);
    return control;
}

// The numbers pass through float, which holds whole numbers exactly only up to 16777216; larger
// ones may come back changed.
Slider& DebugSettingsList::AddInteger(const std::string& category, const std::string& description, int least,
                                      int most, int value, std::function<void(int)> onChanged) {
    return AddSlider(category, description, static_cast<float>(least), static_cast<float>(most),
                     static_cast<float>(value), true,
                     [onChanged](float changed) { onChanged(static_cast<int>(changed)); });
}

Slider& DebugSettingsList::AddFloat(const std::string& category, const std::string& description, float least,
                                    float most, float value, std::function<void(float)> onChanged) {
    return AddSlider(category, description, least, most, value, false, std::move(onChanged));
}

void DebugSettingsList::AddText(const std::string& category, const std::string& description,
                                const std::string& current, std::function<void(std::string)> onEndEdit) {
    auto& control = AddRow<InputField>(category, description, "Text");
    control.SetText(current);
    // Listens to the end of editing, so the caller gets the finished text rather than each
    // keystroke.
    control.onEnd.Add(std::move(onEndEdit));
}
