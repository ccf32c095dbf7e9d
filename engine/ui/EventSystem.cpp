/*
 * Turns touches, mouse, keys and controllers into calls on components. Find takes the uppermost
 * graphic that a ray meets, and FindTarget climbs from it to the nearest component for a kind of
 * event. In frames when it is neither switched off nor waiting for a new screen to be seen, Update
 * leads each finger's Hold through Begin, Move and End, then serves the mouse, the wheel, the
 * Chooser and the way back. Handlers may switch it all off in the middle of a call, so holds are
 * looked up anew after a move and leave the list before they end.
 */
#include "engine/ui/EventSystem.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/draw/Screen.h"
#include "engine/input/Controllers.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/math/Rect.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Neighbour.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <ranges>
#include <tuple>
#include <utility>

namespace Engine {
namespace {

// In shares of the screen's height.
constexpr float dragThreshold = 10.f / 720;
constexpr float doubleClickRadius = 60.f / 720;  // thumbs hardly meet the same place twice

// Where a ray meets the plane of an object, in its coordinates.
Vector2 Meet(const SceneObject& object, const Ray& ray) {
    const glm::mat4 toLocal = glm::inverse(object.transform.matrix());
    const Vector3 origin(toLocal * Vector4(ray.origin, 1));
    const Vector3 direction(toLocal * Vector4(ray.direction, 0));
    // Goes along the ray to where z is 0: from z = 10 with a direction of z = -2 that is five
    // times the direction. A ray parallel to the plane never gets there, so its origin is taken.
    return Vector2(origin - direction * (direction.z == 0 ? 0 : origin.z / direction.z));
}

// What covers the screen also covers what could be scrolled to.
bool Covers(const SceneObject& object, const Vector2& position) {
    const Rect screen = Screen::area();
    // Only places beyond the screen count here. On the screen the rectangle itself decides.
    if (screen.Contains(position)) return false;
    const Rect place = PlaceOnScreen(object);
    return place.left() < 1 && place.bottom() < 1 && place.right() > screen.right() - 1 &&
           place.top() > screen.top() - 1;
}

// What a ray meets of an object and everything below it, the uppermost first.
Graphic* Find(const SceneObject& object, const Ray& ray, const Vector2& position) {
    const Vector2 place = Meet(object, ray);
    const Rectangle* rectangle = object.Find<Rectangle>();
    const bool isInside = rectangle && rectangle->rect().Contains(place);
    for (const auto& component : object.components()) {
        const auto* group = dynamic_cast<const CanvasGroup*>(component.get());
        // Such a group lets the ray through to whatever lies behind, with everything below it,
        // whereas a clip area does so only outside its rectangle.
        if (group && group->isEnabled() && !group->blocksTouches) return nullptr;
        if (dynamic_cast<const ClipArea*>(component.get()) && component->isEnabled() && !isInside)
            return nullptr;
    }
    // Later children lie on top, so they are asked first, and all of them before the object
    // itself. A child with a canvas of its own is left out, as FindCanvases lists canvases
    // separately.
    for (size_t i = object.children().size(); i-- > 0;) {
        const SceneObject& child = *object.children()[i];
        if (!child.isActiveItself() || child.Find<Canvas>()) continue;
        if (Graphic* found = Find(child, ray, position)) return found;
    }
    if (!rectangle) return nullptr;
    for (size_t i = object.components().size(); i-- > 0;) {
        auto* graphic = dynamic_cast<Graphic*>(object.components()[i].get());
        if (graphic && graphic->isEnabled() && graphic->isTouchable &&
            (isInside ? graphic->Contains(place) : Covers(object, position)))
            return graphic;
    }
    return nullptr;
}

// The uppermost one below an object.
BackTarget* FindBackTarget(const SceneObject& object) {
    // An inactive object or a group that is not interactable hides its whole branch from the back
    // key.
    const CanvasGroup* group = object.Find<CanvasGroup>();
    if (!object.isActiveItself() || (group && !group->isInteractable)) return nullptr;
    for (size_t i = object.children().size(); i-- > 0;)
        if (BackTarget* found = FindBackTarget(*object.children()[i])) return found;
    return object.Find<BackTarget>();
}

struct SeenCanvas {
    const Canvas* canvas;
    const Camera* viewer;
};
// The uppermost first.
std::vector<SeenCanvas> FindCanvases() {
    std::vector<SeenCanvas> canvases;
    for (const Canvas* canvas : std::views::reverse(Canvas::Shown()))
        if (const Camera* viewer = canvas->viewer()) canvases.push_back({canvas, viewer});
    // Camera depth counts first, then the layer, then the order. The sort is stable and starts
    // from the reversed list, so among equals the one that came later in Shown stays in front.
    std::ranges::stable_sort(canvases, std::greater(), [](const SeenCanvas& seen) {
        return std::tuple(seen.viewer->depth, seen.canvas->sortingLayer, seen.canvas->drawingOrder);
    });
    return canvases;
}

// The nearest component of a kind at or above a graphic.
template <class Target>
Component* FindTarget(const Graphic* graphic) {
    return graphic ? dynamic_cast<Component*>(graphic->object().FindInParents<Target>()) : nullptr;
}

// Does nothing without a component. One that is there must be a Target, or the cast throws, so
// pass only what FindTarget found for the same kind.
template <class Target, class... Arguments>
void Tell(const Ref<Component>& component, void (Target::*what)(Arguments...),
          std::type_identity_t<Arguments>... arguments) {
    if (component) (dynamic_cast<Target&>(*component).*what)(arguments...);
}

}  // namespace

Vector2 PointerEvent::PlaceIn(Rectangle& rectangle, const Vector2& position, const Camera& viewer) {
    rectangle.Place();
    return Meet(rectangle.object(), viewer.ScreenToRay(position));
}

Vector2 PointerEvent::PlaceIn(Rectangle& rectangle) const {
    return viewer ? PlaceIn(rectangle, position, *viewer) : Vector2(0);
}

EventSystem::EventSystem() {
    Application::Current().loop.AddWork(FrameLoop::Phase::Interface, [this] {
        const double frameTime = Application::Current().clock.steadyFrameTime;
        // This clock also runs while the system is switched off or waiting, so the spans for hasty
        // and double presses go on passing.
        seenTime += frameTime;
        if (offSwitch.isTaken()) return;
        // First the frames are counted down, then the seconds, and only after both does Update
        // look at any input.
        if (framesUnseen > 0)
            --framesUnseen;
        else if (timeToSee > 0)
            timeToSee -= frameTime;
        else
            Update();
    });
}

void EventSystem::OnFrame() {
    for (const Touch& touch : Touches::all())
        if (touch.phase == Touch::Phase::Began) lastTouch = {touch.position, {}, seenTime};
}

std::shared_ptr<const void> EventSystem::SwitchOff() {
    // Update does not run while the switch is taken, so nobody else would end these holds.
    if (!isOff()) LetGo();
    BeginScreen();
    return offSwitch.Take();
}

void EventSystem::BeginScreen() {
    // With no component remembered, isTooHasty finds a mismatch whatever lies there now, so a
    // quick second tap at the same place does nothing on the new screen.
    lastClick.pressed = {};
    Service<Chooser>().BeginScreen();
}

void EventSystem::BeginUnasked() {
    LetGo();
    BeginScreen();
    framesUnseen = 2;  // it is drawn in the next one
    timeToSee = secondsToReady;
}

void EventSystem::LetGo() {
    // The list is emptied before anybody is told, so a handler that comes back here finds nothing
    // to release twice. Nobody hears of a click, as Release sends none.
    for (Hold& hold : std::exchange(holds, {})) Release(hold);
    Tell(std::exchange(hovered, nullptr), &HoverTarget::OnPointerExit);
}

Graphic* EventSystem::Find(const Vector2& position) {
    for (const SeenCanvas& seen : FindCanvases())
        if (Graphic* found =
                Engine::Find(seen.canvas->object(), seen.viewer->ScreenToRay(position), position))
            return found;
    return nullptr;
}

EventSystem::Hold* EventSystem::FindHold(int finger) {
    const auto hold = std::ranges::find(holds, finger, [](const Hold& held) { return held.event.finger; });
    return hold == holds.end() ? nullptr : &*hold;
}

void EventSystem::Update() {
    for (const Touch& touch : Touches::all()) {
        if (touch.phase == Touch::Phase::Began) Begin(touch.finger, touch.position);
        const Hold* found = FindHold(touch.finger);
        if (!found) continue;
        // Whoever hears of an event may switch all this off, which drops all holds.
        Hold hold = *found;
        const bool ends = touch.phase == Touch::Phase::Ended;
        // In a slow frame a finger moves on and is lifted at once.
        if (touch.phase == Touch::Phase::Moved || (ends && touch.position != hold.event.position)) {
            Move(hold, touch.position);
            // Move changed the copy, so it is written back, but only if the hold is still in the
            // list.
            Hold* still = FindHold(touch.finger);
            if (!still) continue;
            *still = hold;
        }
        if (!ends) continue;
        // It leaves the list before End tells anybody, or a handler that switches this off would
        // release it a second time.
        std::erase_if(holds, [&](const Hold& held) { return held.event.finger == touch.finger; });
        End(hold);
    }
    FollowMouse();
    if (Touches::wheel() != 0)
        Tell(FindTarget<WheelTarget>(Find(Touches::mouse())), &WheelTarget::OnWheel, Touches::wheel());
    const bool wasTyping = InputField::WithKeyboard();  // then it was for the field
    Service<Chooser>().Update();
    if (!wasTyping && (Keys::wentDown(Key::Escape) || Controllers::wentDown(ControllerPart::EastButton)))
        GoBack();
}

BackTarget* EventSystem::backTarget() {
    for (const SeenCanvas& seen : FindCanvases())
        if (BackTarget* target = FindBackTarget(seen.canvas->object())) return target;
    return nullptr;
}

void EventSystem::GoBack() {
    // A quick second press is dropped, so that it does not also close what the first one has
    // uncovered. A press that finds no target counts as a first one too.
    if (seenTime < lastBackTime + doubleClickTime) return;
    lastBackTime = seenTime;
    BackTarget* const target = InputField::WithKeyboard() ? nullptr : backTarget();
    if (!target) return;
    target->OnBack();
    onBack();
}

void EventSystem::FollowMouse() {
    // Nothing is looked up while the mouse rests, so what slides beneath it is noticed only with
    // its next movement.
    if (Touches::mouse() == mouse) return;
    mouse = Touches::mouse();
    const Ref<Component> now = FindTarget<HoverTarget>(Find(mouse));
    if (now == hovered) return;
    // The new one is stored before the old one hears of its exit, and exit comes before enter.
    Tell(std::exchange(hovered, now), &HoverTarget::OnPointerExit);
    Tell(now, &HoverTarget::OnPointerEnter);
}

void EventSystem::Begin(int finger, const Vector2& position) {
    Hold hold;
    hold.event = {finger, position, position, {0, 0}, {}};
    if (const Graphic* graphic = Find(position)) {
        hold.event.viewer = graphic->object().FindInParents<Canvas>()->viewer();
        hold.pressed = FindTarget<PressTarget>(graphic);
        // Only the press is dropped. The drag target stays, so a finger that comes down too soon
        // can still scroll.
        if (hold.pressed && isTooHasty(position, *hold.pressed)) hold.pressed = {};
        hold.dragged = FindTarget<DragTarget>(graphic);
    }
    // It is listed before the handlers run, so that one of them that switches this off finds the
    // hold and releases it.
    holds.push_back(hold);
    Tell(hold.pressed, &PressTarget::OnPointerDown, hold.event);
    Tell(hold.dragged, &DragTarget::OnPotentialDrag, hold.event);
}

// Whether it is the second half of a double click whose first half has led on, or must not spend anything.
bool EventSystem::isTooHasty(const Vector2& position, const Component& target) const {
    const auto follows = [&](const Click& click, double seconds) {
        // On a screen 1080 pixels high this is 90.
        const float radius = doubleClickRadius * static_cast<float>(Screen::height());
        return seenTime <= click.time + seconds && glm::distance(position, click.place) <= radius;
    };
    // The last touch counts here whether or not it met anything, whereas the last click needs a
    // press that was let go.
    if (follows(lastTouch, hastyTime) && KeyHint::IsFinal(target)) return true;
    if (!follows(lastClick, doubleClickTime)) return false;
    // Looks again at where the last click began. If the same target is still there, quick repeated
    // presses are fine, but if another or none is, the first click has changed the screen.
    const Component* there = FindTarget<PressTarget>(Find(lastClick.place));
    return !there || there != lastClick.pressed;
}

void EventSystem::Move(Hold& hold, const Vector2& position) {
    hold.event.movement = position - hold.event.position;
    hold.event.position = position;
    // On a screen 1440 pixels high a finger has to get more than 20 pixels from its start. Until
    // then it may still become a click.
    if (!hold.isDragging && hold.dragged &&
        glm::distance(position, hold.event.start) > dragThreshold * static_cast<float>(Screen::height())) {
        hold.isDragging = true;
        // The drag takes the finger from another press target, which hears that it is up and gets
        // no click. A component that is both keeps its press.
        if (hold.pressed != hold.dragged) {
            Tell(hold.pressed, &PressTarget::OnPointerUp, hold.event);
            hold.pressed = {};
        }
        Tell(hold.dragged, &DragTarget::OnBeginDrag, hold.event);
    }
    // The movement that begins a drag is also its first step.
    if (hold.isDragging) Tell(hold.dragged, &DragTarget::OnDrag, hold.event);
}

void EventSystem::End(Hold& hold) {
    const Ref<Component> pressed = hold.pressed;
    // Keeps where the press began but when it ended, for isTooHasty.
    if (pressed) lastClick = {hold.event.start, pressed, seenTime};
    Tell(pressed, &PressTarget::OnPointerUp, hold.event);
    // Cleared so that Release below does not send a second OnPointerUp.
    hold.pressed = {};
    // It is a click only if the finger is lifted over the same target, and that hears OnPointerUp
    // before OnClick.
    if (pressed && FindTarget<PressTarget>(Find(hold.event.position)) == pressed.get())
        Tell(pressed, &PressTarget::OnClick, hold.event);
    Release(hold);
}

void EventSystem::Release(Hold& hold) {
    // After End only the drag is left to finish. From LetGo the press may be open as well.
    Tell(hold.pressed, &PressTarget::OnPointerUp, hold.event);
    if (hold.isDragging) Tell(hold.dragged, &DragTarget::OnEndDrag, hold.event);
}

}  // namespace Engine
