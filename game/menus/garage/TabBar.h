#pragma once

#include "engine/core/Event.h"
#include "engine/data/Describe.h"

/// Buttons in one bar, its children, of which one is chosen. Each begins with the template "Garage/Tab".
class TabBar : public Engine::Component {
public:
    Engine::Event<int> onChange;  ///< the player has chosen another one

    int chosen() const { return chosenTab; }
    /// Shows another one as chosen, without a word to anybody.
    void Choose(int tab);

    void OnCreate() override;

    ENGINE_DESCRIBE(TabBar, (Engine::Component), onChange)

private:
    int chosenTab = 0;
};
