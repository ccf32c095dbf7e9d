#pragma once

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "game/menus/Menu.h"

#include <memory>

/// A switch from one menu to another: the old one stays until the new one is ready and lies over it, and
/// nothing can be pressed until that is seen. Only one plays at a time. It begins at the end of the frame;
/// what is asked for until then becomes a part of it, and what is asked for later follows it, or cuts the
/// rest of the opening short.
class MenuTransition : public Engine::Component {
public:
    Engine::Event<> onComplete;  ///< the next menu is ready and about to show

    static void Begin(Menu<>* from, Menu<>* to, Menu<>::Action onComplete, bool destroyFrom);
    /// Whether one plays or is about to.
    static bool isTransitioning();
    /// Whether the next menu is still to be seen, so that whatever is pressed was for the one before.
    static bool isHidingNext();
    /// Begins what was asked for at once, unless another one plays.
    static void ForceStart();

    void OnLateFrame() override;
    void OnRemove() override;

private:
    static MenuTransition& Make();
    void Take(Menu<>* newFrom, Menu<>* newTo, bool shouldDestroyFrom);
    Engine::Routine Play();
    Engine::Routine Enter();
    Engine::Routine Close();
    void TakeOver();  ///< the next menu covers the one before
    void ShowBar();
    void Leave();
    void CutShort();
    void Complete();

    Engine::Ref<Menu<>> from, to;
    bool destroyFrom = false;  ///< `from` is left for good
    bool hasRequest = false;
    bool hasBegun = false;
    bool isSeen = false;  ///< the next menu can be used, while its parts still slide into their places
    Engine::Ref<MenuTransition> queuedTransition;  ///< inactive until this one has ended
    std::shared_ptr<const void> inputSwitch;
};
