/*
 * Turns a text with lines such as "90 tl" into entries, and finds the keys held at a given step.
 * The constructor reads line by line and throws at the first fault; it keeps the steps strictly
 * rising, and At needs that order for its binary search. One table of controls serves both the
 * parser and the help text.
 */
#include "game/simulation/InputScript.h"

#include "engine/data/FormatError.h"

#include <algorithm>
#include <charconv>
#include <string>

namespace {

struct Control {
    char key;
    bool PhysicsInput::*isHeld;
    const char* name;
};

constexpr Control controls[]{
    {'t', &PhysicsInput::throttle, "throttle"},     {'b', &PhysicsInput::brake, "brake"},
    {'l', &PhysicsInput::leanLeft, "lean left"},    {'r', &PhysicsInput::leanRight, "lean right"},
    {'g', &PhysicsInput::go, "automatic throttle"},
};
// A line must have at least one character after the space, so letting go of everything is written
// with this one.
constexpr char none = '-';

// False for a key that there is not.
bool Press(char key, PhysicsInput& input) {
    const auto control = std::ranges::find(controls, key, &Control::key);
    if (control == std::end(controls)) return key == none;
    return input.*control->isHeld = true;
}

}  // namespace

std::string InputScript::keys() {
    std::string text;
    for (const Control& control : controls) text += std::string{control.key, ' '} + control.name + ", ";
    return text + none + " none";
}

InputScript::InputScript(std::string_view text, const std::string& fileName) {
    for (int number = 1; !text.empty(); ++number) {
        std::string_view line = text.substr(0, text.find('\n'));
        // The last line may lack a line break; min then stops at the end of the text.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        if (line.ends_with('\r')) line.remove_suffix(1);
        const auto fail = [&](const std::string& what) {
            throw Engine::FormatError(fileName + ":" + std::to_string(number) + ": " + what);
        };
        Entry entry{};
        const char* end = line.data() + line.size();
        const auto [rest, error] = std::from_chars(line.data(), end, entry.fromStep);
        // In "90 tl" rest points at the space. The length is tested before *rest is read, so a
        // blank line or a bare "90" fails without reading past the end.
        if (error != std::errc() || rest + 1 >= end || *rest != ' ') fail("needs a step and keys");
        if (entry.fromStep < 0 || (!entries.empty() && entry.fromStep <= entries.back().fromStep))
            fail("steps must rise from 0");
        for (const char key : std::string_view(rest + 1, static_cast<size_t>(end - rest - 1)))
            if (!Press(key, entry.input)) fail("unknown key " + std::string(1, key));
        entries.push_back(entry);
    }
}

const PhysicsInput& InputScript::At(int step) const {
    static constexpr PhysicsInput nothing;
    // With entries at 10 and 90, step 89 finds the first, step 90 the second, and step 9 gives no
    // keys.
    const auto next = std::ranges::upper_bound(entries, step, {}, &Entry::fromStep);
    return next == entries.begin() ? nothing : std::prev(next)->input;
}
