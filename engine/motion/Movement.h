#pragma once

#include "engine/math/KeyFrames.h"
#include "engine/motion/MovedValue.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// Takes one value of an object through key frames.
class Movement {
public:
    /// Takes the path of a MovedValue, and keys with commas between them. Each is a time in seconds, a value
    /// and, if it is not linear, the ease on the way to it: "0 0.86, 0.22 1 BackOut". One number may stand
    /// for all three of a vector.
    Movement(std::string path, std::string_view keys);
    Movement(std::string path, std::shared_ptr<const KeyFrames> numbers);

    /// Finds the value below an object, or on it, and notes how it stands. False when there is none. Raises a
    /// FormatError when the keys do not fit it.
    bool Begin(SceneObject& root);
    /// Puts the value back to how it stood at Begin, unless it is one that can only be replaced.
    void Return() const;
    /// Brings the value to a time in seconds, or by a share from how it stands towards that.
    void Write(float time, float share);

    /// The time of the last key.
    float seconds() const { return frames->keys.empty() ? 0 : frames->keys.back().time; }

    const std::string path;

private:
    void ReadTexts();

    std::shared_ptr<const KeyFrames> frames;
    std::vector<std::string> texts;  ///< the keys' values as texts, for a value without numbers
    size_t shownText = 0;            ///< up to which of them the value was set
    MovedValue value;
    Vector4 start{0};
};

}  // namespace Engine
