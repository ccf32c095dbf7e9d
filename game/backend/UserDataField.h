#pragma once

#include "engine/data/Type.h"

#include <string>
#include <string_view>
#include <vector>

namespace ZarvoNet {

/// A field of a record as the back end knows it.
class UserDataField {
public:
    UserDataField(const Engine::RecordType& recordType, const Engine::Field& recordField)
        : type(&recordType), field(&recordField) {}
    /// The fields that a record type itself has, in their order.
    static std::vector<UserDataField> Of(const Engine::RecordType& record);

    const std::string& name() const { return field->name; }
    std::string id() const;  ///< such as Career+zones

    std::string ToJson(const void* record) const;
    /// Sets the field. When the text cannot be read, the field stays as it is and the log says why.
    void Read(std::string_view json, void* record) const;

private:
    const Engine::RecordType* type;
    const Engine::Field* field;
};

}  // namespace ZarvoNet
