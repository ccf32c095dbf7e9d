/*
 * Turns single fields of a record into typed JSON and back through the engine's type descriptions,
 * so that a record can be stored, compared and merged field by field without its type being known.
 */
#include "game/backend/UserDataField.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"

namespace Json = Engine::Json;

namespace ZarvoNet {

std::vector<UserDataField> UserDataField::Of(const Engine::RecordType& record) {
    std::vector<UserDataField> fields;
    for (const Engine::Field& field : record.fields)
        if (!field.isInherited && field.canGet && field.canSet) fields.emplace_back(record, field);
    return fields;
}

std::string UserDataField::id() const {
    return type->shortName + '+' + field->name;
}

std::string UserDataField::ToJson(const void* record) const {
    std::string json;
    field->Get(record,
               [&](const void* value) { json = Json::Write(field->type(), value, Json::Dialect::Typed); });
    return json;
}

void UserDataField::Read(std::string_view json, void* record) const {
    const Engine::Type& valueType = field->type();
    try {
        field->Set(record, [&](void* value) {
            // Json::Read fills the fresh value that Replace hands over. What it throws ends in the
            // catch below, so one unreadable field does not stop a caller that reads several in a
            // row.
            valueType.Replace(value, [&](void* fresh) { Json::Read(json, valueType, fresh); });
        });
    } catch (const std::exception& error) {
        Engine::Log::Error("The player's " + id() + " cannot be read: " + error.what());
    }
}

}  // namespace ZarvoNet
