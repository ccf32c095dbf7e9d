#pragma once

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/TypeName.h"
#include "engine/ui/Pointer.h"
#include "game/menus/GameScreen.h"

#include <functional>
#include <string>
#include <string_view>

template <class T = void>
class Menu;

/// A screen of its own: the hub, the garage, the end of a race. Menus form a chain by their parents, of which
/// the current one is the last. While a race runs, the chain is stashed.
template <>
class Menu<void> : public GameScreen, public Engine::BackTarget {
public:
    using Action = std::function<void()>;

    Engine::Ref<Menu> parent;      ///< where closing it leads
    bool destroyOnClose = true;    ///< else it is only hidden when it is left for good
    bool allowChildMenus = false;  ///< else a menu that opens over it takes its place

    /// The title that stands beside the way back, in the player's language.
    virtual std::string localizedTitle() const = 0;
    /// A menu without the bar is a BareMenu.
    virtual bool showTopbar() const { return true; }
    /// The one from which all others are reached. Its view of the bar has neither title nor way back.
    virtual bool isMainMenu() const { return false; }
    /// What stands at the right end of the bar: the wallet, else ways to garage, daily goals and options.
    virtual bool showsWallet() const { return false; }
    /// It follows a race and goes with it.
    virtual bool endsRace() const { return false; }
    /// The screen before it stays until this holds.
    virtual bool isDoneLoading() const { return true; }
    virtual void OnClose() {}
    /// Its way back, also by the back key.
    virtual void OnClickClose() { Close(); }

    /// Whether it comes and goes with its animation.
    bool transitionEnabled() const { return animator && animator->isEnabled(); }
    void SetTransitionEnabled(bool isEnabled);

    /// The menu that was asked for last; it may not be visible yet.
    static Menu* current();
    bool isMenuStash() const;

    // The actions run when the next menu is ready and about to show.
    void Close(Action onComplete = {});
    void CloseImmediate(Action onComplete = {});
    static void CloseAll();
    /// Parks the whole chain behind a race or the editor.
    static void Stash(Action onComplete = {});
    /// Brings it back, or else opens the main menu.
    static void Unstash(Action onComplete = {});
    static void OpenMainMenu(Action onComplete = {});

    void OnBack() override;
    void OnRemove() override;

    ENGINE_DESCRIBE(Menu, (GameScreen), destroyOnClose, allowChildMenus, OnClickClose)

protected:
    /// Makes the menu of a template, which is hidden at first; none when there is no such template.
    static Menu* CreateFrom(const std::string& name);
    static void OpenMenu(Menu& menu, Action onComplete);
    static void OpenMenuImmediate(Menu& menu, Action onComplete);

private:
    bool isClosing = false;
};

/// What every menu derives from: `class GarageMenu : public Menu<GarageMenu>`. Its template is
/// "Menu/Menus/GarageMenu", which begins with "Interface/Menu". It has to say its localizedTitle().
///
///     GarageMenu::Open()->Init(bike);  // Init comes before BeforeEnter
template <class T>
class Menu : public Menu<> {
public:
    static T* Create() { return static_cast<T*>(CreateFrom(Engine::ShortTypeName<T>())); }
    static T* Open(Action onComplete = {}) { return Open(Create(), std::move(onComplete)); }
    static T* Open(T* menu, Action onComplete = {}) {
        if (menu) OpenMenu(*menu, std::move(onComplete));
        return menu;
    }
    /// Shows it in this very frame, on top of whatever is there. BeforeEnter comes before Init.
    static T* OpenImmediate(Action onComplete = {}) {
        T* menu = Create();
        if (menu) OpenMenuImmediate(*menu, std::move(onComplete));
        return menu;
    }

    ENGINE_DESCRIBE(Menu, (Menu<>))
};

/// A menu that has the whole screen to itself: no bar lies over it, so it needs no title.
template <class T>
class BareMenu : public Menu<T> {
public:
    std::string localizedTitle() const override { return {}; }
    bool showTopbar() const override { return false; }

    ENGINE_DESCRIBE(BareMenu, (Menu<T>))
};
