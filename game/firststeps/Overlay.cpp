/*
 * Shows one tutorial step at a time above the menus: a text, an arrow, lifted controls, a blocked
 * background and a way to skip. A step begins with Show, which ends the one before and returns the
 * shared overlay for chained calls. Text, arrow and lifted controls of the earlier step stay until
 * a call replaces or clears them. OnLateFrame keeps the arrow at its target; a used control, a
 * screen about to leave or a locked target leads to Hide, which runs onEnd and then removes the
 * overlay.
 */
#include "game/firststeps/Overlay.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/input/Devices.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Ring.h"
#include "game/economy/CareerManager.h"
#include "game/firststeps/Career.h"
#include "game/foundation/News.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/Menu.h"
#include "game/menus/Popup.h"
#include "game/store/ShowStoreOffersPopup.h"

#include <algorithm>
#include <cassert>
#include <utility>

using namespace Engine;

namespace Onboarding {

ENGINE_TYPE(Overlay)

namespace {

constexpr double fadeTime = 0.25;  // seconds

}  // namespace

// Asks the test anew on each call, so the override set by OnClickSkipOnboarding counts from the
// next check on.
bool skipOnboarding() {
    return GameABTests::onboarding.version() == OnboardingVersion::NoOnboarding;
}

bool isSimpleOnboarding() {
    return GameABTests::onboarding.version() == OnboardingVersion::Simple;
}

void Overlay::OnCreate() {
    group->alpha = 0;
    Animate(*this).Unscaled().Change(*group, &CanvasGroup::alpha, 1, fadeTime);
    offersPause = ShowStoreOffersPopup::HoldNewOffers();
    Service<EventSystem>().onUse.Add(*this, [this](const Control& control) { OnUse(control); });
    News<ScreenNews>().Add(*this, [this](const ScreenNews& news) {
        if (news.moment == GameScreen::Moment::BeforeLeave && &news.screen == screen) Hide();
    });
}

Overlay& Overlay::Show() {
    Overlay& overlay = Service<Overlay>();
    overlay.EndStep();
    overlay.FindPlace();
    overlay.firstFrame = Application::Current().clock.frame;
    // A fade left running would remove the overlay at its end, together with the new step.
    if (overlay.fadeOut) {
        overlay.fadeOut->Stop();
        overlay.fadeOut.reset();
        overlay.group->alpha = 1;
        overlay.group->isInteractable = true;
    }
    return overlay;
}

// Over menus and the popup that is open by now; whatever opens later lies above.
void Overlay::FindPlace() {
    constexpr float aboveMenus = 14;
    Popup<>* const popup = Popup<>::current();
    // Half a step above the popup: over one at depth 20 the overlay lies at 20.5, and a popup at
    // 21 covers it.
    canvas->depth = popup ? popup->canvas->canvas->depth + 0.5f : aboveMenus;
    screen = popup;
    if (!popup) screen = Menu<>::current();
}

void Overlay::Hide() {
    if (!FindService<Overlay>()) return;
    Overlay& overlay = Service<Overlay>();
    overlay.EndStep();
    overlay.StopRoutines();
    overlay.SetTarget(nullptr);
    // Without a blocked background the simple version goes at once, with no fade.
    if (isSimpleOnboarding() && !overlay.background->object().isActive()) {
        overlay.object().RemoveNow();
        return;
    }
    if (overlay.fadeOut) return;
    overlay.group->isInteractable = false;  // he has just gone on
    overlay.fadeOut =
        Animate(overlay).Unscaled().Change(*overlay.group, &CanvasGroup::alpha, 0, fadeTime).Call([&overlay] {
            overlay.object().Remove();
        });
}

// What he has used may just have brought this very step, or lie above it.
void Overlay::OnUse(const Control& control) {
    const bool isOther = control.object().FindInParents<Canvas>()->root().depth < canvas->depth;
    if (isOther && firstFrame != Application::Current().clock.frame && IsAbout(control.object())) Hide();
}

// Tells whether a used control belongs to this step. Without target or lifted parts any control
// does. Otherwise its parents are searched too, so a button inside a lifted card counts as the
// card.
bool Overlay::IsAbout(const SceneObject& control) const {
    const auto& lifted = background->lifted;
    if (!target() && lifted.empty()) return true;
    for (const SceneObject* part = &control; part; part = part->parent())
        if (part == target() || std::ranges::find(lifted, part, &Ref<SceneObject>::get) != lifted.end())
            return true;
    return false;
}

void Overlay::EndStep() {
    // Emptied before the call, so an end that comes back here through Hide or Show does not run
    // twice.
    if (const auto end = std::exchange(onEnd, nullptr)) end();
}

void Overlay::OnRemove() {
    EndStep();
    SetTarget(nullptr);
    ClearClones();
}

void Overlay::HighlightButton(SceneObject* control, bool highlight) {
    if (!control) return;
    // Its menu may be closed by now.
    if (!highlight) return control->ForEach<Ring>([](Ring& ring) { ring.SetEnabled(false); }, true);
    if (const Control* found = control->FindInChildren<Control>())
        found->object().FindOrAdd<Ring>().SetEnabled(true);
}

// --- What the presenter says

Overlay& Overlay::ShowText(std::string text) {
    // The simple version sets the text and hides it again. SpeakBriefly then finds the panel off
    // and stays silent, so callers need not ask for the version.
    ShowTextForceVerbose(std::move(text));
    if (isSimpleOnboarding()) HideText();
    return *this;
}

Overlay& Overlay::ShowTextForceVerbose(std::string text) {
    HideText();
    label->text = std::move(text);
    agentPanel->object().SetActive(true);
    return *this;
}

Overlay& Overlay::HideText() {
    agentPanel->object().SetActive(false);
    briefPanel->object().SetActive(false);
    // Every change of text passes here and resets the skip button, so PlaceSkip has to follow
    // ShowText, HideText and SpeakBriefly in a chain.
    return PlaceSkip({0, 0}, {40, 40});
}

Overlay& Overlay::SetPosition(AnchorPresets anchor, const Vector2& position) {
    constexpr float usualHeight = 44;
    // Presets are counted row by row, three to a row. The value 8 gives column 2, so the panel
    // goes to the right corner and the right avatar speaks.
    const int column = static_cast<int>(anchor) % 3;
    assert(anchor >= AnchorPresets::BottomLeft);
    agentPanel->SetCorner({column / 2.f, 0});
    agentPanel->SetPosition({position.x, 0});
    bubble->SetPosition({0, usualHeight + position.y});
    return ShowRightAvatar(column == 2);
}

Overlay& Overlay::ShowRightAvatar(bool right) {
    rightAvatar->SetActive(right);
    leftAvatar->SetActive(!right);
    const float side = right ? 1 : 0;
    const float height = bubble->position().y;
    bubble->SetCorner({1 - side, 0});
    bubble->SetPosition({0, height});
    // Read before the anchor moves and written back after, so the tail keeps its offset on the
    // other side.
    const Vector2 fromCorner = tail->position();
    tail->SetAnchor({side, 1});
    tail->SetPosition(fromCorner);
    return *this;
}

Overlay& Overlay::SpeakBriefly(AnchorPresets anchor, const Vector2& position, float width) {
    const int column = static_cast<int>(anchor) % 3, row = static_cast<int>(anchor) / 3;
    const float up = 1 - static_cast<float>(row) / 2;
    // Has to be read before HideText, which switches this panel off.
    const bool speaks = agentPanel->object().isActiveItself();
    HideText();
    briefPanel->object().SetActive(speaks);
    briefLabel->text = label->text;
    briefPanel->SetCorner({static_cast<float>(column) / 2, up});
    briefPanel->SetPosition(position);
    briefPanel->SetWidth(width);
    // The picture is taken to be as wide as the panel is high. With a width of 590 and a height of
    // 100, 470 is left for the bubble.
    const float besidePicture = width - briefPanel->size().y - 20;
    briefBubble->SetCorner({1, up});
    briefBubble->SetPosition({0, 0});
    briefBubble->SetWidth(besidePicture);
    // On the edge that looks into the screen.
    const float edge = up > 0 ? 0 : 1;
    briefSkip->SetCorner({1, edge});
    // Edge 1 gives 26 and edge 0 gives -26, which sets the button off from the edge by the same
    // amount either way.
    briefSkip->SetPosition({-24, edge * 52 - 26});
    return *this;
}

Overlay& Overlay::SpeakInRace() {
    return Devices::inUse() == Device::TouchScreen ? SpeakBriefly(AnchorPresets::BottomCenter, {0, 20}, 520)
                                                   : SpeakBriefly(AnchorPresets::BottomRight, {-24, 20}, 450);
}

Overlay& Overlay::PlaceSkip(const Vector2& corner, const Vector2& position) {
    Rectangle& place = *loneSkip->Find<Rectangle>();
    place.SetCorner(corner);
    place.SetPosition(position);
    return *this;
}

Overlay& Overlay::ShowButton(std::string text, std::function<void()> action) {
    agentPanel->object().SetActive(true);
    button->object().parent()->SetActive(true);
    buttonText->text = std::move(text);
    buttonAction = std::move(action);
    Service<EventSystem>().BeginUnasked();
    Service<Chooser>().GoOn(*button);
    return *this;
}

Overlay& Overlay::HideButton() {
    button->object().parent()->SetActive(false);
    return *this;
}

void Overlay::OnButtonClicked() {
    // Called through a copy, since the action may set another one with ShowButton or end the
    // overlay while it still runs.
    if (const auto action = buttonAction) action();
}

void Overlay::OnClickSkip() {
    const char* question =
        CareerManager::isVersusUnlocked() ? "Onboarding/SkipQuestion" : "Onboarding/SkipToVersusQuestion";
    AlertPopup::Show(AlertPopup::Type::Warning, "Onboarding/SkipTitle", question)
        .Done([](AlertPopup::Button answer) {
            if (answer == AlertPopup::Button::Yes) OnClickSkipOnboarding();
        });
}

void Overlay::OnClickSkipOnboarding() {
    // Comes first, so that OnSkip and the lessons it may stir already find the tutorials skipped.
    GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
    Hide();
    Career::OnSkip();
}

void Overlay::HideAfterSeconds(float seconds) {
    // The time is a parameter because the coroutine keeps its own copy of it, while a capture
    // would end with the temporary lambda.
    StartRoutine([](double time) -> Routine {
        co_await Seconds(time);
        Hide();
    }(seconds));
}

// --- Where he points

Overlay& Overlay::ShowArrow(SceneObject& target, float angle, const Vector2& offset) {
    arrowOffset = offset;
    useRelativeArrowOffset = false;
    return PointAt(target, angle);
}

Overlay& Overlay::ShowArrowAtRelativeOffset(SceneObject& target, float angle, const Vector2& relativeOffset) {
    arrowOffset = relativeOffset;
    useRelativeArrowOffset = true;
    return PointAt(target, angle);
}

Overlay& Overlay::PointAt(SceneObject& target, float angle) {
    SetTarget(target.Find<Rectangle>());
    arrow->object().transform.SetLocalRotation(AngleAxis(angle, {0, 0, 1}));
    arrow->object().SetActive(true);
    OnLateFrame();  // this frame's has been, perhaps
    return *this;
}

void Overlay::SetTarget(Rectangle* target) {
    // The former hint gets its own value back before wasFirst is overwritten for the new one.
    if (keyHint) keyHint->isFirst = wasFirst;
    arrowTarget = target;
    Control* const control = target ? target->object().FindInChildren<Control>() : nullptr;
    keyHint = control ? &control->object().FindOrAdd<KeyHint>() : nullptr;
    if (!keyHint) return;
    wasFirst = std::exchange(keyHint->isFirst, true);
    Service<Chooser>().GoOn(*control);
}

Overlay& Overlay::HideArrow() {
    SetTarget(nullptr);
    arrow->object().SetActive(false);
    return *this;
}

void Overlay::OnLateFrame() {
    const bool speaks = agentPanel->object().isActiveItself() || briefPanel->object().isActiveItself();
    // The button on its own is for steps without a text that point at something or block the
    // screen.
    loneSkip->SetActive(!speaks && (arrowTarget || background->object().isActiveItself()));
    if (!arrowTarget) return;
    const Control* const control = keyHint ? keyHint->object().Find<Control>() : nullptr;
    // A target that can no longer be pressed would leave the player stuck, so the step ends.
    if (control && !control->isInteractable) return Hide();
    const auto corners = arrowTarget->worldCorners();
    const Vector3 lowerLeft = corners[0], upperLeft = corners[1], lowerRight = corners[3];
    // Relative offsets are parts of the target's sides. On one 200 wide and 100 high, {0.5, -0.1}
    // lies 100 to the right of the upper left corner and 10 above it.
    const Vector3 place = useRelativeArrowOffset ? upperLeft + (lowerRight - lowerLeft) * arrowOffset.x +
                                                       (lowerLeft - upperLeft) * arrowOffset.y
                                                 : (upperLeft + lowerRight) / 2.f + Vector3(arrowOffset, 0);
    arrow->SetPosition(Vector2(canvas->object().transform.ToLocal(place)));
}

// --- What can be pressed

Overlay& Overlay::BlockScreen() {
    background->object().SetActive(true);
    return *this;
}

Overlay& Overlay::UnblockScreen() {
    background->object().SetActive(false);
    return *this;
}

Overlay& Overlay::CloneOnTop(SceneObject& original, bool highlight) {
    // No copy is made here: the background's list refers to the original itself, which IsAbout
    // searches and ClearClones empties.
    background->lifted.push_back(original);
    if (highlight) HighlightButton(&original, true);
    return *this;
}

Overlay& Overlay::ClearClones() {
    if (!background) return *this;
    for (const Ref<SceneObject>& original : background->lifted) HighlightButton(original, false);
    background->lifted.clear();
    // The arrow goes as well, so a chain has to call ClearClones before it shows a new one.
    return HideArrow();
}

}  // namespace Onboarding
