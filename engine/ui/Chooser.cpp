#include "engine/ui/Chooser.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/Screen.h"
#include "engine/input/Binding.h"
#include "engine/input/Touches.h"
#include "engine/math/Rect.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Neighbour.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Ring.h"
#include "engine/ui/ScrollKeys.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Engine {

ENGINE_TYPE(KeyHint)

namespace {

constexpr int finger = 1000;         // that presses in the player's place
constexpr double firstRepeat = 0.4;  // seconds until a held arrow moves on
constexpr double laterRepeats = 0.12;

struct Arrow {
    Vector2 direction;
    std::array<Binding, 3> bindings;
};
const std::array arrows{Arrow{{-1, 0}, {Key::Left, ControllerPart::PadLeft, ControllerPart::LeftStickLeft}},
                        Arrow{{1, 0}, {Key::Right, ControllerPart::PadRight, ControllerPart::LeftStickRight}},
                        Arrow{{0, 1}, {Key::Up, ControllerPart::PadUp, ControllerPart::LeftStickUp}},
                        Arrow{{0, -1}, {Key::Down, ControllerPart::PadDown, ControllerPart::LeftStickDown}}};

const std::array<Binding, 3> pressers{Key::Enter, Key::PadEnter, ControllerPart::SouthButton};

bool IsHeld(const Binding& binding) {
    return binding.value() >= Controllers::heldFrom;
}

// How much a control is what the player wants next: keys begin with the greatest that there is.
enum class Appeal { None, LeadsAway, Usual, Sun, First };
Appeal AppealOf(const Control& control) {
    const KeyHint* hint = control.object().Find<KeyHint>();
    if (hint && hint->isFirst) return Appeal::First;
    if (KeyHint::IsFinal(control)) return Appeal::None;
    if (control.isSun()) return Appeal::Sun;
    return hint && hint->isLast ? Appeal::LeadsAway : Appeal::Usual;
}

// Else a list would have to scroll to it.
bool IsOnScreen(const Control& control) {
    return Screen::area().Contains(control.placeOnScreen().centre());
}

// How gladly keys begin with a control: what is seen comes before all else.
std::pair<bool, Appeal> RankOf(const Control& control) {
    const Appeal appeal = AppealOf(control);
    return {appeal > Appeal::None && IsOnScreen(control), appeal};
}

ScrollView* ListOf(Control& control) {
    return control.object().FindInParents<ScrollView>();
}

// Whether a finger could use it now.
bool CanChoose(const Control* control) {
    if (!control || !control->isActive() || !control->isChoosable || !control->canUse()) return false;
    return control->object().Find<Rectangle>() && control->isInReach();
}

template <class Condition>
std::vector<Control*> FindControls(Condition condition) {
    std::vector<Control*> controls;
    for (const Canvas* canvas : Canvas::Shown())
        if (canvas->takesKeys)
            canvas->object().ForEach<Control>([&](Control& control) {
                if (condition(control) && CanChoose(&control)) controls.push_back(&control);
            });
    return controls;
}

std::vector<Control*> FindControls() {
    return FindControls([](const Control&) { return true; });
}

// What arrows take for one thing: a control, or the card that it lies on.
const SceneObject& CardOf(const Control& control) {
    for (const SceneObject* place = &control.object(); place; place = place->parent())
        if (const KeyHint* hint = place->Find<KeyHint>(); hint && hint->isCard) return *place;
    return control.object();
}

// In canvas units.
Rect PlaceOf(const SceneObject& thing) {
    const float unit = static_cast<float>(Screen::height()) / 720;
    const Rect place = PlaceOnScreen(thing);
    return {place.x / unit, place.y / unit, place.width / unit, place.height / unit};
}

float AreaOf(const Control& control) {
    const Vector2 size = control.placeOnScreen().size();
    return size.x * size.y;
}

}  // namespace

bool KeyHint::IsFinal(const Component& control) {
    const KeyHint* hint = control.object().Find<KeyHint>();
    return hint && hint->isFinal;
}

// The bar over the menus has the same ways on the next one: there they are nobody's choice yet.
void Chooser::BeginScreen() {
    lastPressed = nullptr;
    const auto leadsAway = [](const Ref<Control>& control) {
        return control && AppealOf(*control) == Appeal::LeadsAway;
    };
    std::erase_if(earlier, leadsAway);
    if (leadsAway(current)) isOwnChoice = false;
}

void Chooser::Update() {
    if (InputField* const field = InputField::WithKeyboard(); field && !LeadOut(*field)) return;
    if (!Touches::all().empty() || Touches::wheel() != 0) isShown = false;
    if (isShown && (isLost || !CanChoose(current) || hasBetter())) {
        Choose();
        if (chosen() && !isOwnChoice && KeyHint::IsFinal(*current)) isShown = false;
    }

    const bool hadRing = chosen();
    FollowArrows();
    const bool hasEnter = Keys::wentDown(Key::Enter) || Keys::wentDown(Key::PadEnter);
    const bool hasButton = Controllers::wentDown(ControllerPart::SouthButton);
    if (!hadRing && (hasEnter || hasButton)) Choose();
    Press((hasEnter && (hadRing || isObvious())) || (hasButton && hadRing));
}

void Chooser::OnFrame() {
    if (std::ranges::any_of(pressers, &Binding::wentDown)) lastKeyTime = Service<EventSystem>().time();
}

// The keyboard is for the field, but for the arrows that a line has no use for. Says whether an arrow leads
// on.
bool Chooser::LeadOut(InputField& field) {
    Press(false);  // what has opened it
    const bool movesOn = std::ranges::any_of(arrows, [](const Arrow& arrow) {
        return std::ranges::any_of(arrow.bindings, [](const Binding& binding) {
            return binding.wentDown() && binding != Key::Left && binding != Key::Right;
        });
    });
    if (!movesOn && !Controllers::wentDown(ControllerPart::SouthButton) &&
        !Controllers::wentDown(ControllerPart::EastButton))
        return false;
    field.Leave();
    Begin();
    GoOn(field);
    return movesOn;
}

void Chooser::FollowArrows() {
    const double now = Application::Current().clock.unscaledTime;
    for (size_t i = 0; i < arrows.size(); ++i) {
        const auto& [direction, bindings] = arrows[i];
        const bool isHeld = std::ranges::any_of(bindings, IsHeld);
        if (std::ranges::any_of(bindings, &Binding::wentDown)) {
            if (!chosen()) {
                Choose();
                continue;
            }
            nextMoves[i] = now + firstRepeat;
            if (Control* const left = isOwnChoice ? nullptr : TakeEarlier(FindControls(), true))
                Show(*left);
            else
                Move(direction);
        } else if (!isHeld) {
            nextMoves[i] = never;
        } else if (now >= nextMoves[i]) {
            nextMoves[i] = now + laterRepeats;
            Move(direction);
        }
    }
}

// Whether something has come that the player rather wants than what keys have begun with.
bool Chooser::hasBetter() const {
    return !isOwnChoice && !FindControls([least = RankOf(*current)](const Control& control) {
                                return RankOf(control) > least;
                            }).empty();
}

// Something to begin with: what was chosen before, or what has the greatest appeal; of those that nobody
// points out the uppermost.
void Chooser::Choose() {
    isShown = true;
    nextMoves.fill(never);
    const std::vector<Control*> controls = FindControls();
    const auto isThere = [&](const Control* control) { return std::ranges::count(controls, control) > 0; };
    const bool isBelow = current && !isThere(current.get());
    Control* next =
        isLost && isOwnChoice && isThere(current.get()) ? current.get() : TakeEarlier(controls, false);
    const bool wasChosen = next;
    if (!next && !controls.empty())
        next = *std::ranges::max_element(controls, {}, [](const Control* control) {
            const auto rank = RankOf(*control);
            const Vector2 centre = control->placeOnScreen().centre();
            return std::pair(rank, rank.second >= Appeal::Sun ? 0 : centre.y - centre.x / 4);
        });
    if (next && !wasChosen && AppealOf(*next) == Appeal::None) next = nullptr;
    isLost = !next;
    if (!next) return;
    if (isBelow && isOwnChoice && !wasChosen) earlier.push_back(current);
    isOwnChoice = wasChosen;
    current = *next;
}

// Keys never come back to what spends something by themselves, but the next arrow does.
Control* Chooser::TakeEarlier(const std::vector<Control*>& controls, bool isFinal) {
    std::erase(earlier, nullptr);
    for (size_t i = earlier.size(); i-- > 0;)
        if (Control* const control = earlier[i];
            std::ranges::count(controls, control) > 0 && (AppealOf(*control) == Appeal::None) == isFinal) {
            earlier.resize(i);
            return control;
        }
    return nullptr;
}

// Whether the player knows without the ring what Enter will press.
bool Chooser::isObvious() const {
    return chosen() && AppealOf(*current) >= Appeal::Sun && !KeyHint::IsFinal(*current);
}

void Chooser::Move(const Vector2& direction) {
    if (!current) return;
    if (current->OnArrow(direction)) {
        isOwnChoice = true;
        return;
    }
    Control* const next = FindNext(direction);
    ScrollView* const list = ListOf(*current);
    auto* const pages = dynamic_cast<PageScroller*>(list);
    // The next row may have nothing to press: nobody leaves a list there that goes on.
    const bool leaves = list && !pages && (!next || ListOf(*next) != list);
    if (leaves && ScrollOn(*list, direction)) return;
    if (next)
        Show(*next);
    else if (pages && direction.x != 0)
        pages->MoveTo(
            std::clamp(pages->currentPage() + static_cast<int>(direction.x), 0, pages->pageCount() - 1));
}

// What a card has on that side comes first, then the next card as a whole. Only within a list they lead
// beyond the screen.
Control* Chooser::FindNext(const Vector2& direction) const {
    const SceneObject& card = CardOf(*current);
    const ScrollView* const list = ListOf(*current);
    std::vector<Control*> onCard, beyond;
    for (Control* control : FindControls())
        if (control != current && (IsOnScreen(*control) || ListOf(*control) == list))
            (&CardOf(*control) == &card ? onCard : beyond).push_back(control);
    const auto find = [&](const std::vector<Control*>& controls, const auto& thingOf) {
        std::vector<Rect> places;
        for (const Control* control : controls) places.push_back(PlaceOf(thingOf(*control)));
        const auto next = FindNeighbour(PlaceOf(thingOf(*current)), direction, places);
        return next ? controls[*next] : nullptr;
    };
    if (Control* const next = find(
            onCard, [](const Control& control) -> auto& { return control.object(); }))
        return next;
    std::vector<Control*> largest;
    for (Control* control : beyond)
        if (std::ranges::none_of(beyond, [control](const Control* other) {
                return &CardOf(*other) == &CardOf(*control) && AreaOf(*other) > AreaOf(*control);
            }))
            largest.push_back(control);
    return find(largest, CardOf);
}

void Chooser::GoOn(Control& next) {
    if (!isShown) return;
    current = next;
    isOwnChoice = AppealOf(next) != Appeal::First;  // that one has the ring anyhow, for as long as it is
}

void Chooser::Show(Control& control) {
    lastPressTime = lastKeyTime = never;
    current = control;
    isOwnChoice = true;
    if (ScrollView* list = ListOf(control)) list->Reveal(*control.object().Find<Rectangle>());
}

// Whoever presses twice means what he has pressed first, as with a finger.
bool Chooser::isTooHasty() const {
    const auto follows = [](double time, double seconds) {
        return std::abs(Service<EventSystem>().time() - time) < seconds;
    };
    return (follows(lastPressTime, EventSystem::doubleClickTime) && lastPressed != current) ||
           (follows(lastKeyTime, EventSystem::hastyTime) && KeyHint::IsFinal(*current));
}

void Chooser::Press(bool isNew) {
    const PointerEvent event{.finger = finger};
    if (isNew && !pressed && chosen() && !isTooHasty()) {
        pressed = current;
        pressed->OnPointerDown(event);
        InputField::SkipTyped();
    }
    if (!pressed || std::ranges::any_of(pressers, IsHeld)) return;
    const Ref<Control> released = std::exchange(pressed, {});
    lastPressed = released;
    lastPressTime = Service<EventSystem>().time();
    released->OnPointerUp(event);
    if (released && released == chosen()) released->OnClick(event);
}

void Chooser::Draw(const SceneObject& object, Brush& brush) const {
    if (chosen() && &current->object() == &object) Ring::Draw(*object.Find<Rectangle>(), brush);
}

}  // namespace Engine
