/*
 * Keeps the chain of open menus and hands its changes to MenuTransition. currentMenu is the end of
 * the chain, and the parents lead back from there. Opening, closing and stashing set these links
 * and call MenuTransition::Begin with the menu to leave, the one to show and whether the first is
 * left for good. The immediate variants switch animations off for that time and force the
 * transition to start.
 */
#include "game/menus/Menu.h"

#include "engine/core/PerRun.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "game/menus/MenuCanvas.h"
#include "game/menus/MenuTransition.h"

#include <typeinfo>
#include <utility>

using namespace Engine;

namespace {

constexpr const char* mainMenu = "MainMenu";

// Can be empty, in which case current() searches the scenes instead.
PerRun<Ref<Menu<>>> currentMenu;

/// Stands for a chain that is parked. It shows nothing, so the back key goes to what the player sees.
struct MenuStash : BareMenu<MenuStash> {
    void OnCreate() override {
        BareMenu::OnCreate();
        canvasGroup->isInteractable = false;
    }
};

/// Menus switch without their animations while this exists.
class WithoutAnimation {
public:
    // Notes only the menus it has switched off itself, so the destructor does not switch on one
    // that was off before.
    explicit WithoutAnimation(std::initializer_list<Menu<>*> menus) {
        for (Menu<>* menu : menus)
            if (menu && menu->transitionEnabled()) {
                menu->SetTransitionEnabled(false);
                changed.emplace_back(menu);
            }
    }
    ~WithoutAnimation() {
        for (Menu<>* menu : changed)
            if (menu) menu->SetTransitionEnabled(true);
    }

private:
    // Checked again at the end, since a menu may be removed while the guard exists.
    std::vector<Ref<Menu<>>> changed;
};

/// Nobody comes through a screen twice on his way back: an earlier menu of the same kind goes, with all that
/// was opened from there. What is still visible goes with the transition.
void TakePlaceOfTwin(Menu<>& menu, const Menu<>* visible) {
    Menu<>* twin = menu.parent;
    while (twin && !twin->isMenuStash() && typeid(*twin) != typeid(menu)) twin = twin->parent;
    // A stash ends the search, so menus parked behind it are left alone.
    if (!twin || twin->isMenuStash()) return;
    // With A, B and C in the chain and a new B over C, the new B ends up with A as its parent. The
    // old B is removed here; C, still visible, is left to the transition.
    while (menu.parent != twin->parent) {
        Menu<>& left = *menu.parent;
        menu.parent = left.parent;
        if (&left != visible) left.object().RemoveNow();
    }
}

}  // namespace

void Menu<>::SetTransitionEnabled(bool isEnabled) {
    if (animator) animator->SetEnabled(isEnabled);
}

Menu<>* Menu<>::current() {
    return *currentMenu ? currentMenu->get() : FindInScenes<Menu>();
}

bool Menu<>::isMenuStash() const {
    return dynamic_cast<const MenuStash*>(this);
}

void Menu<>::OnBack() {
    if (parent && !MenuTransition::isHidingNext()) OnClickClose();
}

void Menu<>::OnRemove() {
    if (*currentMenu == this) *currentMenu = parent;
}

Menu<>* Menu<>::CreateFrom(const std::string& name) {
    const auto source = Resources::Load<Template>("Menu/Menus/" + name);
    if (!source) {
        Log::Error("The menu template of " + name + " is missing");
        return nullptr;
    }
    SceneObject& made = source->Instantiate(&Service<MenuCanvas>().root());
    made.name = name;
    made.SetActive(false);
    return made.Find<Menu>();
}

void Menu<>::OpenMenu(Menu& menu, Action onComplete) {
    Menu* const from = current();
    menu.isClosing = false;
    if (from != &menu) {
        // A menu that allows no children drops out of the chain: the new one gets its parent,
        // which also makes destroyFrom true below.
        menu.parent = from && !from->allowChildMenus ? from->parent.get() : from;
        TakePlaceOfTwin(menu, from);
    }
    const bool destroyFrom = from && from != &menu && menu.parent != from;
    // When the current menu is opened again, the transition starts from its parent, as a menu
    // cannot replace itself.
    MenuTransition::Begin(from == &menu ? menu.parent.get() : from, &menu, std::move(onComplete),
                          destroyFrom);
    *currentMenu = menu;
}

void Menu<>::OpenMenuImmediate(Menu& menu, Action onComplete) {
    Menu* const from = current();
    // Unlike OpenMenu, this heeds neither allowChildMenus nor an earlier menu of the same kind.
    menu.parent = from;
    const WithoutAnimation guard{from, &menu};
    *currentMenu = menu;
    MenuTransition::Begin(from, &menu, std::move(onComplete), false);
    MenuTransition::ForceStart();
}

void Menu<>::Close(Action onComplete) {
    // A second call returns at once and drops its action. OpenMenu clears the flag, so a menu that
    // is opened again can be closed again.
    if (std::exchange(isClosing, true)) return;
    OnClose();
    *currentMenu = parent;
    MenuTransition::Begin(this, parent, std::move(onComplete), true);
}

void Menu<>::CloseImmediate(Action onComplete) {
    const WithoutAnimation guard{parent, this};
    Close(std::move(onComplete));
    MenuTransition::ForceStart();
}

void Menu<>::CloseAll() {
    *currentMenu = current();
    while (Menu* last = *currentMenu) last->Close();
}

void Menu<>::Stash(Action onComplete) {
    Menu* const from = current();
    if (!from) return Log::Warning("Attempted to stash an empty menu stack");
    if (from->isMenuStash()) return Log::Warning("Attempted to stash an already stashed menu stack");
    SceneObject& place = SceneObject::Create("MenuStash", &Service<MenuCanvas>().root());
    auto& stash = place.Add<MenuStash>();
    place.SetActive(false);
    stash.parent = from;
    // Without this OpenMenu would give the next menu the stash's parent, and the stash would fall
    // out of the chain.
    stash.allowChildMenus = true;
    *currentMenu = stash;
    MenuTransition::Begin(from, &stash, std::move(onComplete), false);
}

// Closes what lies over the stash, then the stash itself, which makes its parent current again.
// The action goes with the last step alone.
void Menu<>::Unstash(Action onComplete) {
    while (*currentMenu && !(*currentMenu)->isMenuStash()) (*currentMenu)->CloseImmediate();
    if (*currentMenu)
        (*currentMenu)->CloseImmediate(std::move(onComplete));
    else
        OpenMainMenu(std::move(onComplete));
}

void Menu<>::OpenMainMenu(Action onComplete) {
    if (Menu* menu = CreateFrom(mainMenu)) OpenMenu(*menu, std::move(onComplete));
}
