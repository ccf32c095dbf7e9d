#pragma once

#include "engine/core/Event.h"
#include "engine/data/Describe.h"
#include "engine/data/Template.h"

/// Buttons in one bar, its children, of which one is chosen. Each begins with a template such as
/// "Garage/Tab".
class TabBar : public Engine::Component {
public:
    Engine::Event<int> onChange;  ///< the player has chosen another one

    int chosen() const { return chosenTab; }
    /// Shows another one as chosen, without a word to anybody.
    void Choose(int tab);
    /// Another one behind the others.
    Engine::SceneObject& Add(const Engine::Template& tab);

    void OnCreate() override;

    ENGINE_DESCRIBE(TabBar, (Engine::Component), onChange)

private:
    void Listen(int tab);

    int chosenTab = 0;
};
