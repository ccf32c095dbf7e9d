/*
 * Looks up a path once and keeps what it led to, so that later reads and writes need no search.
 * The constructor settles `kind`, and the other methods branch on it: a place, rotation or scale
 * goes through the object's transform, a field through its component's described access. They may
 * only be called while the value tests true. Numbers travel in a Vector4, anything else as text.
 */
#include "engine/motion/MovedValue.h"

#include "engine/data/TemplatePlan.h"
#include "engine/math/Colour.h"
#include "engine/math/Quaternion.h"

#include <algorithm>
#include <cstring>

namespace Engine {

MovedValue::MovedValue(SceneObject& root, std::string_view path) : object(root) {
    // "Panel/Icon/colour" goes to Panel, then to Icon below it, and leaves "colour" in `path`. A
    // name that is not found empties `object`, which ends the loop.
    for (size_t slash; object && (slash = path.find('/')) != path.npos; path.remove_prefix(slash + 1))
        object = object->FindDescendant(path.substr(0, slash));
    if (!object) return;

    for (const auto& [name, own] : {std::pair("position", Kind::Position),
                                    {"rotation", Kind::Rotation},
                                    {"scale", Kind::Scale},
                                    {"active", Kind::Active}})
        if (path == name) kind = own;
    // A component's field of one of these four names is therefore out of reach.
    if (kind != Kind::Field) return;

    for (const auto& owned : object->components()) {
        Component& candidate = *owned;
        const RecordType* type = RecordType::Find(typeid(candidate));
        setter = type ? type->FindField(path) : nullptr;
        if (!setter) continue;
        const auto found = std::ranges::find_if(
            type->fields, [&](const Field& field) { return field.canGet && field.name == path; });
        getter = found == type->fields.end() ? nullptr : &*found;
        // Moving by numbers starts from the present ones. The search goes on with the next
        // component; if none fits, `component` stays empty and the value tests false, though
        // `setter` may be set.
        if (!getter && NumbersIn(setter->type())) continue;
        component = candidate;
        // Gives the address of the whole object, which can differ from that of its Component part.
        record = dynamic_cast<void*>(&candidate);
        return;
    }
}

const Type& MovedValue::type() const {
    if (kind == Kind::Field) return setter->type();
    return kind == Kind::Active ? TypeOf<bool>() : TypeOf<Vector3>();
}

int MovedValue::NumbersIn(const Type& type) {
    for (const auto& [known, count] : {std::pair(&TypeOf<float>(), 1),
                                       {&TypeOf<Vector2>(), 2},
                                       {&TypeOf<Vector3>(), 3},
                                       {&TypeOf<Vector4>(), 4},
                                       {&TypeOf<Colour>(), 4}})
        if (&type == known) return count;
    return 0;
}

Vector4 MovedValue::numbers() const {
    const Transform& transform = object->transform;
    const Quaternion& rotation = transform.localRotation();
    Vector4 result(0);
    switch (kind) {
        case Kind::Position:
            return {transform.localPosition(), 0};
        case Kind::Rotation:
            return {rotation.x, rotation.y, rotation.z, rotation.w};
        case Kind::Scale:
            return {transform.localScale(), 0};
        default:
            // A Vector2 fills 8 of the 16 bytes; the others stay 0.
            const size_t size = sizeof(float) * static_cast<size_t>(NumbersIn(type()));
            getter->Get(record, [&](const void* value) { std::memcpy(&result, value, size); });
            return result;
    }
}

void MovedValue::SetNumbers(const Vector4& numbers) const {
    Transform& transform = object->transform;
    switch (kind) {
        case Kind::Position:
            return transform.SetLocalPosition(Vector3(numbers));
        case Kind::Rotation:
            // This constructor takes w first, while the numbers have it last.
            return transform.SetLocalRotation({numbers.w, numbers.x, numbers.y, numbers.z});
        case Kind::Scale:
            return transform.SetLocalScale(Vector3(numbers));
        default:
            const size_t size = sizeof(float) * static_cast<size_t>(NumbersIn(type()));
            setter->Set(record, [&](void* value) { std::memcpy(value, &numbers, size); });
    }
}

void MovedValue::SetText(std::string_view text) const {
    if (kind == Kind::Active) return object->SetActive(text == "true");
    setter->Set(record, [&](void* value) { SetFromText(setter->type(), text, value, AssetUse::Load); });
}

}  // namespace Engine
