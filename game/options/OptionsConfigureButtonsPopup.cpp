/*
 * Lets the player drag the race buttons about, working on a copy of the stored layout that reaches
 * the settings only in OnClickClose. Positions in the layout refer to ControlLayout::screen; Show
 * turns them into places on the real area, and TakePlaces turns them back. Both rely on shownArea,
 * so Show must have run first. A press picks a button through Hold, dragging moves it, and the
 * release lets it go.
 */
#include "game/options/OptionsConfigureButtonsPopup.h"

#include "engine/data/Localisation.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/ui/Plate.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Settings;

ENGINE_TYPE(OptionsConfigureButtonsPopup)

namespace {

Rectangle& PlaceOf(const DraggableButton& button) {
    return *button.object().Find<Rectangle>();
}

// Buttons keep their distance to the nearest corner, so on a screen of another shape they stand farther out.
Vector2 ShiftOf(const Vector2& share, const Vector2& area) {
    // Rounding picks the nearest corner. If the area is 100 wider than the layout's screen,
    // buttons in the left half move by -50 and those in the right half by +50; extra height moves
    // only the upper half, by the full amount.
    return (glm::round(share) - Vector2(0.5f, 0)) * (area - ControlLayout::screen);
}

}  // namespace

// Where they overlap, the first one is taken.
std::vector<OptionsConfigureButtonsPopup::Place> OptionsConfigureButtonsPopup::places() const {
    return {{restart, &ControlLayout::restartButtonPosition},
            {throttle, &ControlLayout::throttleButtonPosition},
            {brake, &ControlLayout::brakeButtonPosition},
            {leanRight, &ControlLayout::leanRightButtonPosition},
            {leanLeft, &ControlLayout::leanLeftButtonPosition}};
}

void OptionsConfigureButtonsPopup::Init() {
    layout = UserDataManager::Get<Settings>().data.controlsCurrentLayout;
    Show();
    Hold(nullptr);
}

void OptionsConfigureButtonsPopup::OnFrame() {
    if (buttonArea->size() != shownArea) Show();
}

void OptionsConfigureButtonsPopup::Show() {
    shownArea = buttonArea->size();
    for (const Place& place : places()) {
        const Vector2 position = layout.*place.position;
        const Vector2 share = position / ControlLayout::screen + Vector2(0.5f, 0);
        PlaceOf(*place.button).SetPosition(position + ShiftOf(share, shownArea));
    }
}

void OptionsConfigureButtonsPopup::TakePlaces() {
    for (const Place& place : places()) {
        const Vector2 shown = PlaceOf(*place.button).position();
        // The half is judged by where the button is shown now, so one dragged across the middle
        // belongs to the other corner from then on.
        const Vector2 share = shown / shownArea + Vector2(0.5f, 0);
        layout.*place.position = shown - ShiftOf(share, shownArea);
    }
}

void OptionsConfigureButtonsPopup::Hold(DraggableButton* button) {
    for (const Place& place : places())
        place.button->object().Find<Plate>()->colour =
            Style::ColourOf(&*place.button == button ? "sun" : "pad");
    draggingButton = button;
    actionText->text = Localisation::Text("Menus/Buttons/" + (button ? button->name : "Drag"));
}

void OptionsConfigureButtonsPopup::OnPointerDown(const PointerEvent& event) {
    const Vector2 finger = event.PlaceIn(*buttonArea);
    for (const Place& place : places())
        if (place.button->IsInside(finger)) {
            // Without this offset the button's middle would jump to the finger at the first drag.
            draggingButtonOffset = finger - PlaceOf(*place.button).position();
            return Hold(&*place.button);
        }
}

void OptionsConfigureButtonsPopup::OnDrag(const PointerEvent& event) {
    if (!draggingButton) return;
    Rectangle& button = PlaceOf(*draggingButton);
    const Vector2 half(button.size().x / 2);
    const Rect area = buttonArea->rect();
    // The bounds are drawn in by half the width, so the whole circle stays on the area.
    button.SetPosition(glm::clamp(event.PlaceIn(*buttonArea) - draggingButtonOffset,
                                  Vector2(area.left(), area.bottom()) + half,
                                  Vector2(area.right(), area.top()) - half));
    // Written back at once, because OnFrame lays the buttons out from the layout again when the
    // area changes its size.
    TakePlaces();
}

// OnEndDrag leads here too; letting go a second time changes nothing.
void OptionsConfigureButtonsPopup::OnPointerUp(const PointerEvent&) {
    Hold(nullptr);
}

void OptionsConfigureButtonsPopup::OnClickDefault() {
    layout = {};
    Show();
}

// x is 0 in the middle of the area, so a change of sign mirrors a button.
void OptionsConfigureButtonsPopup::OnClickMirror() {
    for (const Place& place : places())
        PlaceOf(*place.button).SetPosition(PlaceOf(*place.button).position() * Vector2(-1, 1));
    TakePlaces();
}

void OptionsConfigureButtonsPopup::OnClickClose() {
    auto& settings = UserDataManager::Get<Settings>();
    settings.data.controlsCurrentLayout = layout;
    settings.Save();
    Close();
}
