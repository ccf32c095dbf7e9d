/*
 * Marks one child of the bar as chosen, by its index among the children. A click runs the handler
 * from Listen(), which calls Choose() and then onChange; Choose() called from code changes only
 * the looks. The handlers keep the index they were given, so the order of the children has to stay
 * as it is.
 */
#include "game/menus/TabBar.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/ui/Control.h"
#include "engine/ui/Graphic.h"

using namespace Engine;

ENGINE_TYPE(TabBar)

void TabBar::OnCreate() {
    for (int i = 0; i < std::ssize(object().children()); ++i) Listen(i);
    Choose(chosenTab);
}

SceneObject& TabBar::Add(const Template& tab) {
    SceneObject& added = tab.Instantiate(&object());
    Listen(static_cast<int>(object().children().size()) - 1);
    return added;
}

void TabBar::Listen(int tab) {
    object().children()[static_cast<size_t>(tab)]->Find<Button>()->onClick.Add(*this, [this, tab] {
        if (tab == chosenTab) return;
        // The choice is stored before onChange is raised, so a listener that asks chosen() gets
        // the new tab.
        Choose(tab);
        onChange(tab);
    });
}

void TabBar::Choose(int tab) {
    chosenTab = tab;
    for (int i = 0; i < std::ssize(object().children()); ++i) {
        const auto& one = *object().children()[static_cast<size_t>(i)];
        one.FindChild("Chosen")->SetActive(i == tab);
        // What has a colour of its own keeps it.
        const Colour onBar = Brush::ink, onChosen = Style::ColourOf("ink");
        // Swaps only the exact colour of the other state, so choosing the same tab again repaints
        // nothing.
        const auto paint = [&](Graphic& graphic) {
            if (graphic.colour == (i == tab ? onBar : onChosen)) graphic.colour = i == tab ? onChosen : onBar;
        };
        one.ForEach<Graphic>(paint, true);
    }
}
