#include "engine/ui/Chooser.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/draw/Screen.h"
#include "engine/input/Binding.h"
#include "engine/input/Touches.h"
#include "engine/math/Rect.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Neighbour.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Ring.h"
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
constexpr double secondsToReady = 0.5;

struct Arrow {
    Vector2 direction;
    std::array<Binding, 3> bindings;
};
const std::array arrows{Arrow{{-1, 0}, {Key::Left, ControllerPart::PadLeft, ControllerPart::LeftStickLeft}},
                        Arrow{{1, 0}, {Key::Right, ControllerPart::PadRight, ControllerPart::LeftStickRight}},
                        Arrow{{0, 1}, {Key::Up, ControllerPart::PadUp, ControllerPart::LeftStickUp}},
                        Arrow{{0, -1}, {Key::Down, ControllerPart::PadDown, ControllerPart::LeftStickDown}}};

struct Hint {
    bool isFirst = false, isFinal = false, isLast = false;
};
Hint HintOf(const Control& control) {
    const KeyHint* hint = control.object().Find<KeyHint>();
    return hint ? Hint{hint->isFirst, hint->isFinal, hint->isLast} : Hint();
}

// Whether a finger could use it now.
bool CanChoose(const Control* control) {
    if (!control || !control->isActive() || !control->isChoosable || !control->canUse()) return false;
    return control->object().Find<Rectangle>() && control->isInReach();
}

std::vector<Control*> FindControls() {
    std::vector<Control*> controls;
    for (const Canvas* canvas : Canvas::Shown())
        if (canvas->takesKeys)
            canvas->object().ForEach<Control>([&](Control& control) {
                if (CanChoose(&control)) controls.push_back(&control);
            });
    return controls;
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

void Chooser::Update() {
    if (InputField::WithKeyboard()) return;
    if (!Touches::all().empty()) isShown = false;
    if (isShown && (isMakeshift || !CanChoose(current))) Choose();

    const bool hadRing = chosen();
    FollowArrows();
    const bool hasEnter = Keys::wentDown(Key::Enter) || Keys::wentDown(Key::PadEnter);
    const bool hasButton = Controllers::wentDown(ControllerPart::SouthButton);
    if (!hadRing && (hasEnter || hasButton)) Choose();
    // The lower button is the throttle, too: it does not press what has just come at the end of a race.
    const bool isReady = Application::Current().clock.unscaledTime > foundTime + secondsToReady;
    Press((hasEnter && (hadRing || isObvious())) || (hasButton && hadRing && isReady));
}

void Chooser::FollowArrows() {
    const double now = Application::Current().clock.unscaledTime;
    for (size_t i = 0; i < arrows.size(); ++i) {
        const auto& [direction, bindings] = arrows[i];
        const bool isHeld = std::ranges::any_of(
            bindings, [](const Binding& binding) { return binding.value() >= Controllers::heldFrom; });
        if (std::ranges::any_of(bindings, &Binding::wentDown)) {
            if (!chosen()) {
                Choose();
                continue;
            }
            nextMoves[i] = now + firstRepeat;
            Move(direction);
        } else if (!isHeld) {
            nextMoves[i] = never;
        } else if (now >= nextMoves[i]) {
            nextMoves[i] = now + laterRepeats;
            Move(direction);
        }
    }
}

// Something to begin with: what was chosen before, what somebody points out, the sun-coloured one, or
// the uppermost; what leads away comes last.
void Chooser::Choose() {
    isShown = true;
    nextMoves.fill(never);
    std::vector<Control*> controls = FindControls();
    Control* next = TakeEarlier(controls);
    const bool isBack = next;
    const bool isBelow = current && std::ranges::find(controls, current.get()) == controls.end();
    const auto take = [&](auto&& condition) {
        const auto found = std::ranges::find_if(controls, condition);
        if (!next && found != controls.end()) next = *found;
    };
    take([](const Control* control) { return HintOf(*control).isFirst; });
    std::erase_if(controls, [](const Control* control) { return HintOf(*control).isFinal; });
    take([](const Control* control) { return control->isSun(); });
    const auto leadsAway = [](const Control* control) { return HintOf(*control).isLast; };
    isMakeshift = !next && std::ranges::all_of(controls, leadsAway);
    if (!isMakeshift) std::erase_if(controls, leadsAway);
    if (!next && !controls.empty())
        next = *std::ranges::max_element(controls, {}, [](const Control* control) {
            const Vector2 centre = control->placeOnScreen().centre();
            return centre.y - centre.x / 4;
        });
    if (std::exchange(isLost, !next) && next) foundTime = Application::Current().clock.unscaledTime;
    if (!next) return;
    if (isBelow && !isBack) earlier.push_back(current);
    current = *next;
}

Control* Chooser::TakeEarlier(const std::vector<Control*>& controls) {
    std::erase(earlier, nullptr);
    for (size_t i = earlier.size(); i-- > 0;)
        if (Control* const control = earlier[i]; std::ranges::find(controls, control) != controls.end()) {
            earlier.resize(i);
            return control;
        }
    return nullptr;
}

// Whether the player knows without the ring what Enter will press.
bool Chooser::isObvious() const {
    if (!chosen()) return false;
    const Hint hint = HintOf(*current);
    return !hint.isFinal && (hint.isFirst || current->isSun());
}

void Chooser::Move(const Vector2& direction) {
    if (!current || current->OnArrow(direction)) return;
    if (Control* const next = FindNext(direction))
        Show(*next);
    else if (auto* pages = current->object().FindInParents<PageScroller>(); pages && direction.x != 0)
        pages->MoveTo(
            std::clamp(pages->currentPage() + static_cast<int>(direction.x), 0, pages->pageCount() - 1));
}

// What a card has on that side comes first, then the next card as a whole.
Control* Chooser::FindNext(const Vector2& direction) const {
    const SceneObject& card = CardOf(*current);
    std::vector<Control*> onCard, beyond;
    for (Control* control : FindControls())
        if (control != current) (&CardOf(*control) == &card ? onCard : beyond).push_back(control);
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
    isMakeshift = false;
}

void Chooser::Show(Control& control) {
    current = control;
    isMakeshift = false;
    if (auto* view = control.object().FindInParents<ScrollView>())
        view->Reveal(*control.object().Find<Rectangle>());
}

void Chooser::Press(bool isNew) {
    const PointerEvent event{.finger = finger};
    if (isNew && !pressed && chosen()) {
        pressed = current;
        pressed->OnPointerDown(event);
    }
    const bool isHeld = Keys::isHeld(Key::Enter) || Keys::isHeld(Key::PadEnter) ||
                        Controllers::value(ControllerPart::SouthButton) >= Controllers::heldFrom;
    if (isHeld || !pressed) return;
    const Ref<Control> released = std::exchange(pressed, {});
    released->OnPointerUp(event);
    if (released && released == chosen()) released->OnClick(event);
}

void Chooser::Draw(const SceneObject& object, Brush& brush) const {
    if (chosen() && &current->object() == &object) Ring::Draw(*object.Find<Rectangle>(), brush);
}

}  // namespace Engine
