#pragma once

#include "engine/data/Type.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// What a template file says, with every name in it looked up: all that is left is to make the objects.
struct TemplatePlan {
    /// An object of the template, or a component of it.
    struct Place {
        int object = 0;
        int component = -1;

        bool operator==(const Place&) const = default;
    };

    /// What a field is set to. Only one of the three is there besides the text.
    struct Setting {
        const Field* field;
        std::string text;
        std::vector<Place> targets;  ///< of a reference, or the component whose handler an event calls
        const Handler* handler = nullptr;
        std::vector<std::vector<Setting>> records;  ///< the fields of a record, or of each one in a list
    };

    struct Component {
        const RecordType* type;
        bool isEnabled = true;
        std::vector<Setting> settings;
    };

    /// The attributes of an <Object>.
    struct Object {
        std::string name;
        bool active = true;
        std::optional<int> layer;
        Vector3 position{0, 0, 0};
        Vector3 rotation{0, 0, 0};
        Vector3 scale{1, 1, 1};
        ENGINE_DESCRIBE(Object, (), name, active, layer, position, rotation, scale)

        int parent = -1;
        std::vector<Component> components;
        bool isIncluded = false;  ///< it came from another template
    };

    std::vector<Object> objects;  ///< parents before their children
};

/// Whether an asset that a text names is loaded or only looked for.
enum class AssetUse { Load, Find };

/// Gives a value what an attribute's text stands for. False when it stands for nothing.
bool SetFromText(const Type& type, std::string_view text, void* value, AssetUse use);

/// The parts of a text with commas between them, without blanks around them.
std::vector<std::string_view> SplitList(std::string_view text);

}  // namespace Engine
