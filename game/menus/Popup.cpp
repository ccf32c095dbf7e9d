/*
 * Leads popups from their template to their removal. OpenFrom builds one on a canvas of its own,
 * transparent and out of use, and lists it in nextPopups; at the end of the frame Begin shows it,
 * which moves it to openPopups. Leave takes it off the lists at once, while its closing still
 * plays, and End then runs onClose and removes or hides the canvas. The lists hold bare pointers,
 * so OnRemove must take the popup off them too.
 */
#include "game/menus/Popup.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/motion/Animation.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "game/menus/MenuTransition.h"
#include "game/menus/TopBar.h"
#include "game/services/Audio.h"

#include <algorithm>
#include <utility>
#include <vector>

using namespace Engine;

namespace {

constexpr double fadeTime = 0.2;  // of the background when nothing else moves

PerRun<std::vector<Popup<>*>> openPopups;  // the uppermost last
PerRun<std::vector<Popup<>*>> nextPopups;  // those that show from the end of the frame on

void Forget(Popup<>* popup) {
    std::erase(*openPopups, popup);
    std::erase(*nextPopups, popup);
}

}  // namespace

Popup<>* Popup<>::current() {
    return openPopups->empty() ? nullptr : openPopups->back();
}

bool Popup<>::isShowingPopup() {
    return !openPopups->empty() || !nextPopups->empty();
}

bool Popup<>::canComeUnasked() {
    const Menu<>* const menu = Menu<>::current();
    // The comparison at the end also rules out anything else that has taken the back key from the
    // menu.
    return menu && !isShowingPopup() && !MenuTransition::isTransitioning() &&
           EventSystem::backTarget() == menu;
}

void Popup<>::DestroyAll() {
    // Each removal shortens the list through OnRemove and Forget; the loop ends only because of
    // that.
    for (auto* popups : {&*nextPopups, &*openPopups})
        while (!popups->empty()) popups->back()->canvas->object().RemoveNow();
}

Popup<>* Popup<>::OpenFrom(const std::string& name, std::shared_ptr<Template> source) {
    if (!source) source = Resources::Load<Template>("Menu/Popups/" + name);
    if (!source) {
        Log::Error("The popup template of " + name + " is missing");
        return nullptr;
    }
    PopupCanvas* canvas = PopupCanvas::Create();
    if (!canvas) return nullptr;
    SceneObject& made = source->Instantiate(canvas->root);
    made.name = name;
    Popup& popup = *made.Find<Popup>();
    popup.canvas = canvas;
    popup.canvasGroup->alpha = 0;
    popup.SetInUse(false);
    nextPopups->push_back(&popup);
    popup.StartRoutine(popup.Begin());
    return &popup;
}

Routine Popup<>::Begin() {
    co_await EndOfFrame();
    // Leave plays no closing for a popup that has not opened yet, so it ends here, and is removed
    // even after Hide.
    if (state == State::Opening)
        Show();
    else
        End(true);  // somebody has closed it already
}

void Popup<>::Show() {
    Forget(this);
    float& depth = canvas->canvas->depth;
    // Puts it above all open ones: with a depth of 10 of its own and others at 10 and 11 it gets
    // 12. Forget comes first, or it would be measured against itself.
    for (const Popup* other : *openPopups) depth = std::max(depth, other->canvas->canvas->depth + 1);
    openPopups->push_back(this);
    state = State::Open;
    canvas->object().SetActive(true);
    canvasGroup->alpha = 1;
    SetInUse(true);
    LayOut(*canvas->object().Find<Rectangle>());
    if (!sound.empty()) Service<Audio>().PlayMixerSound(sound);
    StartRoutine(PlayOpening());
}

Routine Popup<>::PlayOpening() {
    Tell(this, Moment::BeforeEnter);
    co_await PlayState("Open", 1);
    // It may have been closed while it opened, and must not hear Enter after that.
    if (state == State::Open) Tell(this, Moment::Enter);
}

// Off the lists at once, so current() already gives the popup below. A second call finds the state
// Closed and starts no second closing.
void Popup<>::Leave(bool shouldDestroy) {
    const State before = std::exchange(state, State::Closed);
    Forget(this);
    SetInUse(false);
    if (before == State::Open) StartRoutine(PlayClosing(shouldDestroy));
}

// While it goes, what lies behind it can be used already.
void Popup<>::SetInUse(bool isInUse) {
    canvasGroup->isInteractable = canvasGroup->blocksTouches = isInUse;
    canvas->veil->isTouchable = isInUse;
}

Routine Popup<>::PlayClosing(bool shouldDestroy) {
    Tell(this, Moment::BeforeLeave);
    if (TopBar::isActive() && !MenuTransition::isTransitioning()) TopBar::instance()->Update();
    co_await PlayState("Close", 0);
    Tell(this, Moment::Leave);
    End(shouldDestroy);
}

Routine Popup<>::PlayState(std::string name, float backgroundAtEnd) {
    // Starts from the blur there is now: closed at 0.4 of its opening, the background goes from
    // 0.4 to 0 without a jump. The stored state keeps an overtaken opening from working against
    // the closing.
    const auto fade = [this, start = canvas->blur(), backgroundAtEnd, during = state](float share) {
        if (blurBackground && state == during) canvas->SetBlur(Lerp(start, backgroundAtEnd, share));
    };
    if (animator)
        co_await Play(*this, name, fade);
    else
        co_await Animate(*this).Unscaled().Run(fadeTime, Ease::Linear, fade);
    // Sets the exact end value, whatever share came last.
    fade(1);
}

void Popup<>::End(bool shouldDestroy) {
    // Emptied before it runs, so that it cannot run twice, and run before the removal, which takes
    // this object with it.
    if (const auto action = std::exchange(onClose, {})) Try(action);
    if (shouldDestroy)
        canvas->object().RemoveNow();
    else
        canvas->object().SetActive(false);
}

void Popup<>::OnRemove() {
    Forget(this);
}
