/*
 * Keeps one child of the bar chosen. OnCreate ties each child's button to its index and marks the
 * first choice; a click goes through Choose and then onChange. Children need a Button and a child
 * named "Chosen".
 */
#include "game/menus/garage/TabBar.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"

using namespace Engine;

ENGINE_TYPE(TabBar)

void TabBar::OnCreate() {
    for (int i = 0; i < std::ssize(object().children()); ++i)
        object().children()[static_cast<size_t>(i)]->Find<Button>()->onClick.Add(*this, [this, i] {
            if (i == chosenTab) return;
            // Choosing comes before the event, so listeners already get the new tab from chosen().
            Choose(i);
            onChange(i);
        });
    Choose(chosenTab);
}

void TabBar::Choose(int tab) {
    chosenTab = tab;
    for (int i = 0; i < std::ssize(object().children()); ++i) {
        const auto& one = *object().children()[static_cast<size_t>(i)];
        one.FindChild("Chosen")->SetActive(i == tab);
        const Colour colour = i == tab ? Style::ColourOf("ink") : Brush::ink;
        one.ForEach<Text>([&](Text& text) { text.colour = colour; });
        one.ForEach<Picture>([&](Picture& icon) { icon.colour = colour; });
    }
}
