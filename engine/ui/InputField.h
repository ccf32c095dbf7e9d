#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Graphic.h"

#include <functional>
#include <string>

namespace Engine {

class Text;
enum class Key;

/// A line that the player types into. It has the keyboard from a click until Enter, Escape or a click
/// elsewhere; Tab gives it to the next field of the canvas, with Shift to the one before. Up, Down and all of
/// a controller lead out of it, too.
class InputField : public Control, public DragTarget {
public:
    Ref<Text> label;  ///< shows what is in the field
    Ref<Text> hint;   ///< is seen as long as it is empty
    int mostCharacters = 1000;
    bool isSecret = false;        ///< shows dots
    Event<std::string> onChange;  ///< only when the text really changes, also from code
    Event<std::string> onEnd;     ///< the player has finished
    Event<> onEnter;              ///< after that, when he has pressed Enter
    /// What takes the place of a character that is typed or pasted, 0 for nothing; without it all stay.
    std::function<char32_t(char32_t)> validate;

    std::string text() const;
    void SetText(std::string text);
    /// The one that has the keyboard; none when the game has it.
    static InputField* WithKeyboard();
    /// What was typed in this frame is for nobody any more: a key of it has pressed something.
    static void SkipTyped();
    bool hasKeyboard() const { return WithKeyboard() == this; }
    /// Takes the keyboard, with all of the text selected.
    void Select();
    /// Gives it back, with all that was typed up to now.
    void Leave();

    void OnCreate() override;
    void OnFrame() override;
    void OnHide() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

    ENGINE_DESCRIBE(InputField, (Control), label, hint, mostCharacters, isSecret, onChange, onEnd, onEnter,
                    SetText)

private:
    friend class FieldFace;

    void TakeKeyboard();
    void TakeTyped();
    void Take(Key key);
    void LeadOn();
    void Insert(std::u32string_view typed);
    void MoveTo(size_t place);
    std::u32string_view selection() const;
    size_t PlaceAt(const PointerEvent& event) const;
    void End();
    void Show();

    std::u32string characters;
    size_t cursor = 0;      ///< the character before which it stands
    size_t otherEnd = 0;    ///< of the selection, which begins or ends at the cursor
    double lastAction = 0;  ///< the cursor blinks since then
};

/// What a field looks like, with its cursor and what is selected.
class FieldFace : public Graphic {
public:
    void OnCreate() override;
    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(FieldFace, (Graphic))

private:
    Ref<InputField> field;
};

}  // namespace Engine
