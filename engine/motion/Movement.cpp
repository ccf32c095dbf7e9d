/*
 * Splits key texts at construction, but reads their values only in Begin, since the type to read
 * them as depends on the object. Afterwards an empty `texts` means that the value moves by
 * numbers, and a filled one that it is replaced by one text after another. Write and Return do
 * nothing before a Begin that found the value.
 */
#include "engine/motion/Movement.h"

#include "engine/data/Enum.h"
#include "engine/data/FormatError.h"
#include "engine/data/TemplatePlan.h"

#include <algorithm>
#include <charconv>
#include <cstring>

namespace Engine {

Movement::Movement(std::string valuePath, std::string_view keys) : path(std::move(valuePath)) {
    const auto read = std::make_shared<KeyFrames>();
    for (std::string_view text : SplitList(keys)) {
        KeyFrames::Key& key = read->keys.emplace_back();
        const auto time = std::from_chars(text.data(), text.data() + text.size(), key.time);
        const size_t start = text.find(' ');
        // The time must end right at the first blank: "0.22 1" passes, "0.22s 1" and a lone "0.22"
        // do not.
        if (time.ec != std::errc() || time.ptr != text.data() + std::min(start, text.size()) ||
            start == text.npos)
            throw FormatError("\"" + std::string(text) + "\" is no key: it needs a time and a value");
        text.remove_prefix(start + 1);
        const size_t last = text.rfind(' ');
        // "1 BackOut" leaves "1" as the value. A last word that is no ease stays part of the
        // value, and a value of a single word is not tried as one.
        const auto ease = last == text.npos ? std::nullopt : ParseEnum<Ease>(text.substr(last + 1));
        if (ease) key.ease = *ease;
        texts.emplace_back(ease ? text.substr(0, last) : text);
    }
    if (!std::ranges::is_sorted(read->keys, {}, &KeyFrames::Key::time))
        throw FormatError("The keys of \"" + path + "\" are not in the order of their times");
    frames = read;
}

Movement::Movement(std::string valuePath, std::shared_ptr<const KeyFrames> numbers)
    : path(std::move(valuePath)), frames(std::move(numbers)) {}

bool Movement::Begin(SceneObject& root) {
    value = MovedValue(root, path);
    if (!value) return false;
    // Converted texts are gone, so a second Begin does not read them again.
    if (!texts.empty()) ReadTexts();
    if (texts.empty()) start = value.numbers();
    shownText = 0;
    return true;
}

void Movement::ReadTexts() {
    const Type& type = value.type();
    const size_t size = sizeof(float) * static_cast<size_t>(MovedValue::NumbersIn(type));
    const auto read = std::make_shared<KeyFrames>(*frames);
    for (size_t i = 0; i < texts.size(); ++i) {
        std::string text = texts[i];
        if (&type == &TypeOf<Vector3>() && text.find(' ') == text.npos) text += " " + text + " " + text;
        const auto parsed = type.New();
        if (!SetFromText(type, text, parsed.get(), AssetUse::Find))
            throw FormatError("\"" + texts[i] + "\" is no value for \"" + path + "\"");
        std::memcpy(&read->keys[i].value, parsed.get(), size);
    }
    // By now each text was tried, so a wrong one is reported at Begin even where the texts
    // themselves are kept.
    if (size == 0) return;
    if (value.isRotation()) read->kind = KeyFrames::Kind::Angles;
    frames = read;
    texts.clear();
}

void Movement::Return() const {
    if (value && texts.empty()) value.SetNumbers(start);
}

void Movement::Write(float time, float share) {
    if (!value) return;
    if (texts.empty()) {
        Vector4 numbers = frames->Evaluate(time, start);
        if (share < 1) numbers = KeyFrames::Mix(value.numbers(), numbers, share, value.isRotation());
        return value.SetNumbers(numbers);
    }
    const auto next = std::ranges::upper_bound(frames->keys, time, {}, &KeyFrames::Key::time);
    const auto reached = static_cast<size_t>(next - frames->keys.begin());
    // With keys at 0 and 0.5, time 0.3 gives 1 and shows the first text. A text is set only when
    // the count changes, also when time runs back; before the first key nothing is set.
    if (reached == std::exchange(shownText, reached) || reached == 0) return;
    value.SetText(texts[reached - 1]);
}

}  // namespace Engine
