#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

#include <string_view>

namespace Engine {

/// A value that animators find by name and move: of an object `position`, `rotation`, `scale` and `active`,
/// or a described field of one of its components, which must be readable if it is made of numbers. "colour"
/// is one of the object itself, "Panel/Icon/colour" one of its descendant "Icon" below "Panel". Controls
/// stand where their Rectangle says, so move its `shift`.
class MovedValue {
public:
    /// Nothing.
    MovedValue() = default;
    /// Nothing when the path leads nowhere.
    MovedValue(SceneObject& root, std::string_view path);

    /// Whether there is something, and it was not removed.
    explicit operator bool() const { return component || (kind != Kind::Field && object); }
    bool isRotation() const { return kind == Kind::Rotation; }

    /// What a text for it stands for: a rotation is written as three angles in degrees.
    const Type& type() const;
    /// How many numbers such a value has, up to 4; 0 for one that can only be replaced, such as a text or a
    /// picture.
    static int NumbersIn(const Type& type);

    /// The value's numbers; a rotation is the x, y, z and w of a Quaternion.
    Vector4 numbers() const;
    void SetNumbers(const Vector4& numbers) const;
    void SetText(std::string_view text) const;

private:
    enum class Kind { Position, Rotation, Scale, Active, Field };

    Kind kind = Kind::Field;
    Ref<SceneObject> object;
    Ref<Component> component;
    void* record = nullptr;  ///< the component as its own class
    const Field* getter = nullptr;
    const Field* setter = nullptr;
};

}  // namespace Engine
