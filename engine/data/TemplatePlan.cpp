/*
 * Turns the text of an attribute into a value, guided by the described type. SetFromText goes down
 * through optionals and lists until it meets a value or an asset; SplitList cuts the lists.
 */
#include "engine/data/TemplatePlan.h"

#include <algorithm>

namespace Engine {

std::vector<std::string_view> SplitList(std::string_view text) {
    std::vector<std::string_view> parts;
    while (!text.empty()) {
        const size_t comma = std::min(text.find(','), text.size());
        std::string_view part = text.substr(0, comma);
        part.remove_prefix(std::min(part.find_first_not_of(' '), part.size()));
        // For a blank part find_last_not_of gives npos, and npos + 1 is 0, so the part is empty:
        // "a, ,b" gives "a", "" and "b". A comma at the end adds nothing: "a," gives just "a".
        parts.push_back(part.substr(0, part.find_last_not_of(' ') + 1));
        text.remove_prefix(std::min(comma + 1, text.size()));
    }
    return parts;
}

bool SetFromText(const Type& type, std::string_view text, void* value, AssetUse use) {
    switch (type.kind) {
        case Type::Kind::Value:
            return static_cast<const ValueType&>(type).Parse(text, value);
        case Type::Kind::Asset: {
            const auto& asset = static_cast<const AssetType&>(type);
            if (use == AssetUse::Find) return asset.Exists(text);
            asset.Load(value, text);
            return true;
        }
        case Type::Kind::Optional: {
            const auto& optional = static_cast<const OptionalType&>(type);
            return SetFromText(optional.element(), text, optional.Create(value), use);
        }
        case Type::Kind::List: {
            const auto& list = static_cast<const ListType&>(type);
            bool isRead = true;
            list.Replace(value, [&](void* fresh) {
                size_t count = 0;
                // A part that cannot be read does not end the loop; the others are still filled
                // in, and the result is false.
                for (const std::string_view part : SplitList(text)) {
                    const auto fill = [&](void* element) {
                        if (!SetFromText(list.element(), part, element, use)) isRead = false;
                    };
                    if (!list.Append(fresh, count++, fill)) isRead = false;
                }
            });
            return isRead;
        }
        default:
            // Records, references and events are set from the other members of a Setting.
            return false;
    }
}

}  // namespace Engine
