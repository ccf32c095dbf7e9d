/*
 * Opens a list of choices beside a rectangle and reports the one that is clicked. Open makes the
 * list from a template, fills its rows, places the panel and scrolls to the chosen row, in that
 * order, because scrolling needs the final height of the view. After that OnFrame matches typed
 * letters against the names and hands the row found to the Chooser. A choice's number is at once
 * its index in names and among the children of rows.
 */
#include "engine/ui/ChoiceList.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Culture.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/input/Keys.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Control.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(ChoiceList)

namespace {

constexpr float rowHeight = 52;
constexpr float padding = 12;

}  // namespace

ChoiceList& ChoiceList::Open(Rectangle& below, const std::vector<std::string>& choices, int chosen) {
    // The rectangle must stand below a canvas, which becomes the parent of the list.
    SceneObject* canvas = &below.object().FindInParents<Canvas>()->object();
    SceneObject& object = Resources::Load<Template>("Interface/Choices")->Instantiate(canvas);
    ChoiceList& list = *object.Find<ChoiceList>();
    list.Fill(choices, chosen);
    list.PlaceBeside(below, static_cast<int>(choices.size()));
    // A negative number means that nothing is chosen: no row is marked, and the list begins at its
    // top.
    list.Reveal(std::max(chosen, 0));
    return list;
}

void ChoiceList::Fill(const std::vector<std::string>& choices, int chosen) {
    const auto row = Resources::Load<Template>("Interface/Choice");
    rows->SetHeight(rowHeight * static_cast<float>(choices.size()));
    for (int i = 0; i < std::ssize(choices); ++i) {
        SceneObject& choice = row->Instantiate(&rows->object());
        Rectangle& place = *choice.Find<Rectangle>();
        place.anchorMin = {0, 1};
        place.anchorMax = {1, 1};
        // Rows hang from the upper edge and are counted downwards: row 2 reaches from -156 to
        // -104.
        place.offsetMin = {0, -rowHeight * static_cast<float>(i + 1)};
        place.offsetMax = {0, -rowHeight * static_cast<float>(i)};
        choice.Find<Plate>()->colour = i == chosen ? Style::ColourOf("sand") : Colour::transparent;
        Text& text = *choice.FindInChildren<Text>();
        text.isRich = false;
        text.text = choices[static_cast<size_t>(i)];
        // Added in the order of the rows, so that a match in OnFrame gives the row directly.
        names.push_back(Culture::Current().ToLower(text.text));
        choice.FindOrAdd<KeyHint>().isFirst = i == chosen;
        choice.Find<Button>()->onClick.Add(*this, [this, i] {
            object().Remove();
            onChosen(i);
        });
    }
}

void ChoiceList::PlaceBeside(Rectangle& opener, int rowCount) {
    Rectangle& whole = *object().Find<Rectangle>();
    const auto corners = opener.worldCorners();
    // Brings the whole up to date before corners are turned into its local space and its room is
    // measured.
    whole.Place();
    const Vector2 low(object().transform.ToLocal(corners[0])), high(object().transform.ToLocal(corners[2]));
    const float wanted = rowHeight * static_cast<float>(rowCount) + 2 * padding;
    const Rect room = whole.rect();
    const float below = low.y - room.bottom() - padding, above = room.top() - high.y - padding;
    // Below is taken when the list fits there or has no less room than above. Ten rows want 544
    // units: with 300 below and 400 above the panel goes above and is 400 high, and the rest is
    // scrolled to.
    const bool isBelow = below >= std::min(wanted, above);
    const float height = std::min(wanted, isBelow ? below : above);
    panel->SetAnchor({0.5f, 0.5f});
    panel->offsetMin = {low.x, isBelow ? low.y - padding - height : high.y + padding};
    panel->offsetMax = {high.x, panel->offsetMin.y + height};
}

void ChoiceList::Reveal(int row) const {
    auto& view = *rows->object().FindInParents<ScrollView>();
    const float height = view.object().Find<Rectangle>()->size().y;
    const float wanted = rowHeight * (static_cast<float>(row) + 0.5f) - height / 2;
    // The first rows cannot reach the middle: row 0 in a view 400 high wants -174, which becomes
    // 0.
    view.SetScrolled(glm::clamp(Vector2(0, wanted), Vector2(0), view.farthest()));
}

// Who waits for a moment begins another word.
void ChoiceList::OnFrame() {
    constexpr double pause = 1;  // second
    const double now = Application::Current().clock.unscaledTime;
    for (const Keystroke& stroke : Keys::typed()) {
        if (stroke.text.empty()) continue;
        // Strokes within a second of each other build one beginning, so that "b" and then "e" look
        // for "be".
        if (now > lastStroke + pause) typed.clear();
        lastStroke = now;
        typed += Culture::Current().ToLower(stroke.text);
        const auto name =
            std::ranges::find_if(names, [this](const std::string& each) { return each.starts_with(typed); });
        // The letters stay even when nothing matches, so further ones find nothing either until a
        // pause clears them.
        if (name == names.end()) continue;
        const auto row = static_cast<size_t>(name - names.begin());
        Reveal(static_cast<int>(row));
        // GoOn does nothing while the Chooser is not shown, so Begin has to come first.
        Service<Chooser>().Begin();
        Service<Chooser>().GoOn(*rows->object().children()[row]->Find<Button>());
    }
}

void ChoiceList::OnClickBeside() {
    // onChosen is not raised here, so the opener's choice stays as it was.
    object().Remove();
}

}  // namespace Engine
