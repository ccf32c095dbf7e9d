/*
 * Edits one line of text with the keyboard, clipboard and pointer. The text is kept as whole
 * characters, with the selection between cursor and otherEnd, which are equal when nothing is
 * selected. One field at a time has the keyboard; in each frame it takes the keystrokes in order,
 * and a count shared by all fields sees to it that none is used twice. Commands go through Take
 * and text through Insert, which refreshes the label before it reports a change. FieldFace draws
 * the state of the field, its selection and its cursor.
 */
#include "engine/ui/InputField.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/data/Unicode.h"
#include "engine/input/Clipboard.h"
#include "engine/input/Devices.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace Engine {

ENGINE_TYPE(InputField, FieldFace)

namespace {

// The field that gets what is typed, or none. Setting it goes with Devices::BeginTyping, and
// clearing it with EndTyping.
PerRun<Ref<InputField>> withKeyboard;

// How much of what was typed in this frame has been for somebody.
size_t& takenStrokes() {
    struct Taken {
        uint64_t frame = 0;
        size_t strokes = 0;
    };
    static PerRun<Taken> taken;
    const uint64_t frame = Application::Current().clock.frame;
    // The first question in a new frame resets the count, as the keystrokes then are others.
    if (taken->frame != frame) *taken = {frame, 0};
    return taken->strokes;
}

// A line that is longer than its room moves along with its cursor.
void KeepInSight(Text& line, size_t cursor) {
    constexpr float cursorWidth = 4;
    Rectangle& rectangle = line.rectangle();
    const float room = std::max(rectangle.size().x - cursorWidth, 0.f), place = line.PlaceOf(cursor);
    // Moves no farther than it must to keep the cursor within the room. With a room of 200, a line
    // of 300 and the cursor at 260, an unmoved line scrolls by 60. The next step keeps it from
    // going beyond either end of the line.
    const float scrolled = std::clamp(-rectangle.shift.x, place - room, place);
    rectangle.shift.x = -std::clamp(scrolled, 0.f, std::max(line.renderedSize().x - room, 0.f));
}

}  // namespace

InputField* InputField::WithKeyboard() {
    return *withKeyboard;
}

// Counts all that was typed so far in this frame as used, so no field gets it.
void InputField::SkipTyped() {
    takenStrokes() = Keys::typed().size();
}

void InputField::TakeKeyboard() {
    // The former field ends first, while it still has the keyboard: otherwise its End would do
    // nothing and its onEnd would not come.
    if (!hasKeyboard() && WithKeyboard()) WithKeyboard()->End();
    *withKeyboard = this;
    Devices::BeginTyping(placeOnScreen());
    lastAction = Application::Current().clock.unscaledTime;
}

void InputField::OnCreate() {
    Show();
}

std::string InputField::text() const {
    return ToText(characters);
}

// Puts the cursor at the end with nothing selected. Text that is too long is cut, and validate is
// not asked.
void InputField::SetText(std::string text) {
    std::u32string fresh = ToCharacters(text);
    fresh.resize(std::min(fresh.size(), static_cast<size_t>(mostCharacters)));
    // The same text reports no change, so a handler of onChange may set it again without going
    // round in circles.
    if (fresh == characters) return;
    characters = std::move(fresh);
    cursor = otherEnd = characters.size();
    Show();
    onChange(this->text());
}

void InputField::Select() {
    if (!canUse()) return;
    TakeKeyboard();
    // All is selected, with the cursor at the end, so the next character replaces the whole text.
    otherEnd = 0;
    cursor = characters.size();
}

// What was typed in this frame still goes into the text before the field ends. If a key among it
// has already ended the field, End does nothing more.
void InputField::Leave() {
    TakeTyped();
    End();
}

void InputField::End() {
    // Whoever ends a field twice gets only one onEnd. The keyboard is given back before that call,
    // so its handler can already pass it to another field.
    if (!hasKeyboard()) return;
    *withKeyboard = nullptr;
    Devices::EndTyping();
    otherEnd = cursor;
    onEnd(text());
}

void InputField::OnHide() {
    Control::OnHide();
    End();
}

void InputField::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!isPressed()) return;
    if (!event.viewer) return Select();  // no finger, but a key
    TakeKeyboard();
    cursor = otherEnd = PlaceAt(event);
}

void InputField::OnDrag(const PointerEvent& event) {
    // Only the cursor follows the finger. The other end stays where the press began, and so the
    // selection grows.
    if (hasKeyboard()) cursor = PlaceAt(event);
}

size_t InputField::PlaceAt(const PointerEvent& event) const {
    if (!label) return characters.size();
    Rectangle& line = label->rectangle();
    // The place is counted from the left edge of the line. It also fits a secret, whose label has
    // one dot for each character.
    return std::min(label->CharacterAt(event.PlaceIn(line).x - line.rect().x), characters.size());
}

void InputField::OnFrame() {
    Control::OnFrame();
    // Without the keyboard the line goes back to its start.
    if (label) KeepInSight(*label, hasKeyboard() ? cursor : 0);
    if (!hasKeyboard()) return;
    // A touch that begins while this field is not pressed has met something else.
    const bool isTouchedElsewhere = std::ranges::any_of(Touches::all(), [&](const Touch& touch) {
        return touch.phase == Touch::Phase::Began && !isPressed();
    });
    // Ends before anything is taken, so this frame's keystrokes stay for another field.
    if (isTouchedElsewhere || !canUse()) return End();
    TakeTyped();
}

void InputField::TakeTyped() {
    // Asked anew for each keystroke, because Enter, Escape or Tab can give the keyboard away and
    // the rest is not for this field.
    while (hasKeyboard() && takenStrokes() < Keys::typed().size()) {
        // Counted before it is handled: Tab lets the next field read on from within this loop, and
        // that must not meet the same keystroke again.
        const Keystroke& stroke = Keys::typed()[takenStrokes()++];
        lastAction = Application::Current().clock.unscaledTime;
        if (stroke.text.empty())
            Take(stroke.key);
        else
            Insert(ToCharacters(stroke.text));
    }
}

// The last field leads to the first. What else was typed in this frame is for the one that has the keyboard
// then.
void InputField::LeadOn() {
    std::vector<InputField*> fields;
    object().FindInParents<Canvas>()->object().ForEach<InputField>([&](InputField& field) {
        if (field.canUse()) fields.push_back(&field);
    });
    if (Keys::isUsed(Key::LeftShift) || Keys::isUsed(Key::RightShift)) std::ranges::reverse(fields);
    // Wraps around: with fields a, b and c, the one after c is a. A field that is alone leads to
    // itself and selects its text.
    const auto next = std::ranges::find(fields, this) + 1;
    InputField& field = **(next == fields.end() ? fields.begin() : next);
    field.Select();
    field.TakeTyped();
}

void InputField::Take(Key key) {
    const bool isCommand = Keys::isUsed(Key::LeftControl) || Keys::isUsed(Key::RightControl) ||
                           Keys::isUsed(Key::LeftCommand) || Keys::isUsed(Key::RightCommand);
    const bool hasSelection = cursor != otherEnd;
    switch (key) {
        case Key::Left:
            // The places are unsigned, so 0 - 1 would become a huge number and move the cursor to
            // the end. The other direction is limited by MoveTo.
            return MoveTo(cursor > 0 ? cursor - 1 : 0);
        case Key::Right:
            return MoveTo(cursor + 1);
        case Key::Home:
            return MoveTo(0);
        case Key::End:
            return MoveTo(characters.size());
        case Key::Backspace:
            // Without a selection the character before the cursor becomes one, and inserting
            // nothing erases it: in "abc" with the cursor at 2, b goes and the cursor stands at 1.
            // Delete does the same on the other side.
            if (!hasSelection && cursor > 0) otherEnd = cursor - 1;
            return Insert({});
        case Key::Delete:
            if (!hasSelection && cursor < characters.size()) otherEnd = cursor + 1;
            return Insert({});
        case Key::Enter:
        case Key::PadEnter:
            // So onEnd comes before onEnter, and the handler of onEnter finds the keyboard free.
            End();
            return onEnter();
        case Key::Escape:
            return End();
        case Key::Tab:
            return LeadOn();
        case Key::A:
            if (isCommand) Select();
            return;
        case Key::C:
        case Key::X:
            // A secret is not copied or cut, though it can be pasted into.
            if (!isCommand || !hasSelection || isSecret) return;
            Clipboard::SetText(ToText(selection()));
            if (key == Key::X) Insert({});
            return;
        case Key::V:
            // Pasted text goes the way of typed text, so the same limit and the same validate
            // apply.
            if (isCommand) Insert(ToCharacters(Clipboard::text()));
            return;
        default:
            return;
    }
}

void InputField::MoveTo(size_t place) {
    cursor = std::min(place, characters.size());
    // With Shift the other end stays, which makes or changes a selection.
    if (!Keys::isUsed(Key::LeftShift) && !Keys::isUsed(Key::RightShift)) otherEnd = cursor;
}

// The view points into the characters, so it must not be used after they change.
std::u32string_view InputField::selection() const {
    const size_t start = std::min(cursor, otherEnd);
    return std::u32string_view(characters).substr(start, std::max(cursor, otherEnd) - start);
}

void InputField::Insert(std::u32string_view typed) {
    // Works on a copy, so that the old text is there to compare with.
    std::u32string changed = characters;
    const size_t start = std::min(cursor, otherEnd);
    changed.erase(start, selection().size());
    size_t place = start;
    for (char32_t character : typed) {
        if (validate) character = validate(character);
        // Control characters such as line breaks are dropped, and validate can refuse a character
        // by returning one. The selection is gone by now and leaves room: with a limit of 5,
        // pasting "abcdef" over the "ell" of "hello" gives "habco", with the cursor at 4.
        if (character >= U' ' && changed.size() < static_cast<size_t>(mostCharacters))
            changed.insert(place++, 1, character);
    }
    cursor = otherEnd = place;
    // The cursor may have moved all the same, but nobody is told.
    if (changed == characters) return;
    characters = std::move(changed);
    Show();
    onChange(text());
}

void InputField::Show() {
    if (label) {
        label->isRich = false;
        // One dot for each character, so that places in the label and in the text stay the same.
        label->text = isSecret ? ToText(std::u32string(characters.size(), U'\u2022')) : text();
    }
    if (hint) hint->SetEnabled(characters.empty());
}

void FieldFace::OnCreate() {
    // Draw relies on a field among the parents.
    field = object().FindInParents<InputField>();
}

void FieldFace::Draw(Brush& brush) {
    const bool isOff = !field->canUse(), isTyping = field->hasKeyboard();
    const Rect place = rectangle().rect();
    brush.AddLeaning(place,
                     isOff      ? Style::ColourOf("disabled")
                     : isTyping ? Colour::white
                                : Style::ColourOf("sand"),
                     10);
    if (!isOff && !isTyping) {
        const Colour shade = Style::ColourOf("sunkShade").WithOpacity(0.35f);
        brush.AddLeaning({place.x + 2 + place.height / 2 * Brush::lean, place.top() - 7, place.width - 4, 5},
                         shade, 3);
    }
    brush.AddLeaning(place,
                     Style::ColourOf(isOff      ? "disabledEdge"
                                     : isTyping ? "lagoon"
                                                : "sunkEdge"),
                     10, isTyping ? 4 : 2);
    brush.inkColour = Style::ColourOf(isOff ? "dust" : "ink");
    if (!isTyping || !field->label) return;

    const Text& label = *field->label;
    const Rect line = label.rectangle().rect();
    const Transform& transform = label.object().transform;
    // The label has coordinates of its own, so the left end of its middle line is brought into
    // those of this object.
    const Vector2 start(object().transform.ToLocal(transform.ToWorld({line.x, line.centre().y, 0})));
    // Takes back the scrolling of KeepInSight: a line moved by -60 that begins at -50 is seen from
    // 10 on.
    const float left = start.x - label.rectangle().shift.x;  // of what is seen of the line
    const auto at = [&](size_t character) {
        // What is scrolled out of sight ends at the border of the line instead of being drawn
        // beyond the field.
        return std::clamp(start.x + label.PlaceOf(character), left, left + line.width);
    };
    // The cursor may stand on either side of the other end. With a list std::minmax returns
    // values, so nothing refers to the temporaries.
    const auto [from, to] = std::minmax({at(field->cursor), at(field->otherEnd)});
    const float height = label.size * 1.3f, bottom = start.y - height / 2;
    if (to > from) {
        const Colour selected = Style::ColourOf("lagoonLight").WithOpacity(0.4f);
        brush.Add(
            {.place = {from, bottom, to - from, height}, .top = selected, .bottom = selected, .radius = 3});
    }
    const double blink = Application::Current().clock.unscaledTime - field->lastAction;
    const Colour lagoon = Style::ColourOf("lagoon");
    // The cursor stays for a full second after each action and then shows for the first 0.6 of
    // every second: after 2.7 seconds it is hidden.
    if (blink < 1 || std::fmod(blink, 1.0) < 0.6)
        brush.Add({.place = {at(field->cursor) + 1, bottom, 3, height}, .top = lagoon, .bottom = lagoon});
}

}  // namespace Engine
