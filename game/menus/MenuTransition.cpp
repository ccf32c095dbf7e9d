/*
 * Plays switches between menus one after another, as a chain: `instance` is the head, and each
 * transition holds the next in queuedTransition. Begin puts a request into the first one that has
 * not begun, OnLateFrame starts Play, and Play brings in the new menu, leaves the old one and
 * removes the object. OnRemove then makes the queued transition the head and wakes it. onComplete
 * runs before the old menu is left.
 */
#include "game/menus/MenuTransition.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "game/menus/HomeButton.h"
#include "game/menus/TopBar.h"

#include <utility>

using namespace Engine;

namespace {

PerRun<Ref<MenuTransition>> instance;

}  // namespace

MenuTransition& MenuTransition::Make() {
    return SceneObject::Create("MenuTransition").Add<MenuTransition>();
}

void MenuTransition::Begin(Menu<>* from, Menu<>* to, Menu<>::Action onComplete, bool destroyFrom) {
    // This comes before the test for an empty instance, because the removal in CutShort makes the
    // queued transition, or none, the head.
    if (*instance && (*instance)->isSeen) (*instance)->CutShort();
    if (!*instance) *instance = Make();
    MenuTransition* last = *instance;
    // With A playing and B queued, a third request joins B instead of adding another link.
    while (last->hasBegun) {
        if (!last->queuedTransition) {
            last->queuedTransition = Make();
            last->queuedTransition->object().SetActive(false);
        }
        last = last->queuedTransition;
    }
    if (onComplete) last->onComplete.Add(std::move(onComplete));
    last->Take(from, to, destroyFrom);
}

bool MenuTransition::isTransitioning() {
    return *instance;
}

bool MenuTransition::isHidingNext() {
    return *instance && !(*instance)->isSeen;
}

// The first request fixes the start, later ones only move the goal. A to B and then B to C, before
// it begins, plays as A to C without showing B.
void MenuTransition::Take(Menu<>* newFrom, Menu<>* newTo, bool shouldDestroyFrom) {
    if (!hasRequest) {
        hasRequest = true;
        from = newFrom;
        destroyFrom = shouldDestroyFrom;
    } else if (shouldDestroyFrom && newFrom) {
        if (newFrom == from)
            destroyFrom = true;
        else if (newFrom == to)
            newFrom->object().RemoveNow();  // it was about to show and is left already
    }
    to = newTo;
}

void MenuTransition::ForceStart() {
    if (*instance) (*instance)->OnLateFrame();
}

void MenuTransition::OnLateFrame() {
    // Called in each frame and by ForceStart too, but the routine may start only once.
    if (std::exchange(hasBegun, true)) return;
    StartRoutine(Play());
}

Routine MenuTransition::Play() {
    inputSwitch = Service<EventSystem>().SwitchOff();
    const bool isBackAgain = from && from == to;  // somebody changed his mind within a frame
    // Neither menu is told anything in that case; only onComplete runs.
    if (!isBackAgain) {
        GameScreen::Tell(from, GameScreen::Moment::BeforeLeave);
        if (to) co_await Enter();
        // Enter has emptied `from` once the new menu took over, so this plays only if there is no
        // next menu or it vanished while loading.
        if (from) co_await Close();
    }
    Complete();
    object().RemoveNow();
}

Routine MenuTransition::Enter() {
    // It waits over the old one, but nothing is seen of it.
    to->Jump("Close");
    to->object().SetActive(true);
    to->object().SetSiblingIndex(to->object().parent()->children().size());
    GameScreen::Tell(to, GameScreen::Moment::BeforeEnter);
    if (auto* home = FindInScenes<HomeButton>(); home && to)
        home->SetIcon(to->parent ? HomeButton::Icon::Back : HomeButton::Icon::Home);
    // The menu can be removed during the wait, so `to` is tested before each use and again
    // afterwards.
    co_await Until([this] { return !to || to->isDoneLoading(); });
    Complete();
    if (!to) co_return;
    LayOut(to->object().FindOrAdd<Rectangle>());
    // Gets the share of the opening that has played. At 0.1 only the bar has changed; from 0.25 on
    // the old menu is left and input works again, while the rest still plays.
    const auto cover = [this, hasBar = false](float share) mutable {
        constexpr float clear = 0.25f;  // of its opening, when nothing of it is transparent any more
        if (share > 0 && !std::exchange(hasBar, true)) ShowBar();  // it comes with the rest
        if (share < clear || isSeen) return;
        TakeOver();
        isSeen = true;
        inputSwitch = nullptr;
    };
    if (to->transitionEnabled())
        co_await GameScreen::Play(to.get(), "Open", cover);
    else
        to->Jump("Open");
    // Without an opening to play, `cover` never ran and the old one is still there.
    if (!isSeen) TakeOver();
    // With isSeen off, a Begin from the Enter handlers queues behind this transition. Cutting it
    // short would tell Enter twice.
    isSeen = false;
    GameScreen::Tell(to, GameScreen::Moment::Enter);
}

void MenuTransition::TakeOver() {
    Leave();
    ShowBar();
}

void MenuTransition::ShowBar() {
    if (!TopBar::isActive()) return;
    to ? TopBar::instance()->Show(*to) : TopBar::instance()->Hide();
}

// No other menu takes its place.
Routine MenuTransition::Close() {
    if (TopBar::isActive()) TopBar::instance()->Hide();
    if (from->transitionEnabled()) co_await GameScreen::Play(from.get(), "Close");
    Complete();
    Leave();
}

// Empties `from` before anybody is told, so a second call finds nothing to leave. The menu is
// removed only if both the request and the menu itself want that, and is hidden otherwise.
void MenuTransition::Leave() {
    const Ref<Menu<>> left = std::exchange(from, nullptr);
    GameScreen::Tell(left, GameScreen::Moment::Leave);
    if (!left) return;
    if (destroyFrom && left->destroyOnClose)
        left->object().RemoveNow();
    else
        left->object().SetActive(false);
}

// Begin calls this only when isSeen is set: the old menu is left and onComplete has run, so just
// the final pose and the Enter moment remain.
void MenuTransition::CutShort() {
    isSeen = false;
    StopRoutines();
    if (to) to->Jump("Open");
    GameScreen::Tell(to, GameScreen::Moment::Enter);
    object().RemoveNow();
}

void MenuTransition::Complete() {
    GameScreen::Try([this] { onComplete.RunOnce(); });
}

void MenuTransition::OnRemove() {
    inputSwitch = nullptr;
    // A transition that is not the head must not change the head when it goes.
    if (*instance != this) return;
    *instance = queuedTransition;
    if (queuedTransition) queuedTransition->object().SetActive(true);
}
