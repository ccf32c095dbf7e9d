/*
 * Reads, writes and creates values by text and by name for code that does not know their C++ type.
 * Pairs of ToText and Parse overloads hold the text forms, and PlainType puts the pair of one type
 * behind ValueType. A RecordType gathers the members of a class and its bases into one list of
 * fields and one of handlers, each with the offset of its part. Register fills two maps that the
 * whole program shares, and the lookups by name or type id find only what it has entered.
 */
#include "engine/data/Type.h"

#include "engine/core/DateTime.h"
#include "engine/data/Decimal.h"
#include "engine/data/JsonText.h"
#include "engine/data/TypeName.h"
#include "engine/math/Colour.h"
#include "engine/math/Rect.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <limits>
#include <map>
#include <span>
#include <typeindex>

namespace Engine {
namespace {

// --- The text forms of single values

template <class Number>
requires std::is_arithmetic_v<Number> std::string ToText(Number value) {
    char digits[32];  // the shortest text that reads back the same
    return {digits, std::to_chars(digits, std::end(digits), value).ptr};
}
template <class Number>
requires std::is_arithmetic_v<Number>
bool Parse(std::string_view text, Number& value) {
    const char* end = text.data() + text.size();
    const auto parse = [&](auto& number) {
        const auto result = std::from_chars(text.data(), end, number);
        return result.ec == std::errc() && result.ptr == end;
    };
    if (parse(value)) return true;
    // Other programs also write 5.0 and 1e3 for whole numbers, and what is too near to 0 for the type.
    using Limits = std::numeric_limits<Number>;
    long double exact = 0;
    // Written as a negation so that NaN, for which each comparison is false, is refused for whole
    // numbers too.
    if (!parse(exact) || !(exact >= Limits::lowest() && exact <= Limits::max())) return false;
    value = static_cast<Number>(exact);
    // A whole number must survive the cast: 5.0 gives 5 and passes, 5.5 gives 5 and fails. A float
    // may be rounded, so 1e-60 becomes 0.
    return std::is_floating_point_v<Number> || value == exact;
}

std::string ToText(bool value) {
    return value ? "true" : "false";
}
bool Parse(std::string_view text, bool& value) {
    if (text != "true" && text != "false") return false;
    value = text == "true";
    return true;
}

std::string ToText(const std::string& value) {
    return value;
}
bool Parse(std::string_view text, std::string& value) {
    value = text;
    return true;
}

std::string ToText(const JsonText& value) {
    return value.text;
}
bool Parse(std::string_view text, JsonText& value) {
    value.text = text;
    return true;
}

std::string ToText(const DateTime& value) {
    return value.ToIsoText();
}
template <class T>
requires requires(const T& value) {
    value.ToText();
}
std::string ToText(const T& value) {
    return value.ToText();
}

template <class T>
bool Take(const std::optional<T>& parsed, T& value) {
    // The value is touched only on success, which keeps the promise of ValueType::Parse that the
    // old one stays.
    if (parsed) value = *parsed;
    return parsed.has_value();
}
bool Parse(std::string_view text, DateTime& value) {
    return Take(DateTime::ParseIso(text), value);
}
bool Parse(std::string_view text, TimeSpan& value) {
    return Take(TimeSpan::Parse(text), value);
}
bool Parse(std::string_view text, Decimal& value) {
    return Take(Decimal::Parse(text), value);
}
bool Parse(std::string_view text, Colour& value) {
    // Colour::Parse hands back a colour, not an optional, so an impossible one is passed along and
    // taken as the sign of failure.
    const Colour none{-1, -1, -1, -1};
    const Colour parsed = Colour::Parse(text, none);
    return Take(parsed == none ? std::nullopt : std::optional(parsed), value);
}

std::string Join(std::span<const float> numbers) {
    std::string text;
    for (const float number : numbers) text.append(text.empty() ? "" : " ").append(ToText(number));
    return text;
}
bool Split(std::string_view text, std::span<float> numbers) {
    for (size_t i = 0; i < numbers.size(); ++i) {
        // The last number takes all that is left, so a surplus one fails: in "1 2 3" for two
        // numbers the second would be "2 3". With too few, a space or a number is missing.
        const size_t end = i + 1 < numbers.size() ? text.find(' ') : text.size();
        if (end == text.npos || !Parse(text.substr(0, end), numbers[i])) return false;
        text.remove_prefix(std::min(text.find_first_not_of(' ', end), text.size()));
    }
    return true;
}

template <int length>
std::string ToText(const glm::vec<length, float>& value) {
    return Join({&value.x, length});
}
template <int length>
bool Parse(std::string_view text, glm::vec<length, float>& value) {
    // Parsed aside, since Split may have filled some components before a later one fails.
    glm::vec<length, float> parsed;
    const bool isVector = Split(text, {&parsed.x, length});
    if (isVector) value = parsed;
    return isVector;
}

std::string ToText(const Rect& value) {
    return ToText(Vector4(value.x, value.y, value.width, value.height));
}
bool Parse(std::string_view text, Rect& value) {
    Vector4 parsed;
    const bool isRect = Parse(text, parsed);
    if (isRect) value = {parsed.x, parsed.y, parsed.z, parsed.w};
    return isRect;
}

template <class T>
constexpr ValueType::Form FormOf() {
    // Must come before the integers, since bool is an integral type as well.
    if (std::is_same_v<T, bool>) return ValueType::Form::Flag;
    if (std::is_integral_v<T>) return ValueType::Form::Integer;
    if (std::is_floating_point_v<T> || std::is_same_v<T, Decimal>) return ValueType::Form::Number;
    if (std::is_same_v<T, JsonText>) return ValueType::Form::Json;
    return ValueType::Form::Text;
}

template <class T>
class PlainType final : public Detail::Common<T, ValueType> {
public:
    PlainType() : PlainType::Common(FormOf<T>()) {}

    std::string ToText(const void* value) const override {
        // The calls are qualified because the methods hide the free functions of the same name. A
        // qualified call in a template sees only overloads declared above it, so those for a new
        // type must stand before this class.
        return Engine::ToText(*static_cast<const T*>(value));
    }
    bool Parse(std::string_view text, void* value) const override {
        return Engine::Parse(text, *static_cast<T*>(value));
    }
};

// --- Registered types

struct Registered {
    const RecordType* type;
    void* (*create)();
};

// A static inside a function is made at the first call, so types can register from the static
// initialisers of other .cpp files, whose order is not fixed.
std::map<std::type_index, Registered>& RegisteredTypes() {
    static std::map<std::type_index, Registered> types;
    return types;
}

// By full name and by short name; none where several types have the short name.
std::map<std::string, const RecordType*, std::less<>>& RegisteredNames() {
    static std::map<std::string, const RecordType*, std::less<>> names;
    return names;
}

}  // namespace

namespace Detail {

template <Plain T>
const Type& PlainTypeOf() {
    static const PlainType<T> type;
    return type;
}

// The body of the template stands only here, so each plain type needs a line in this list; without
// one, its use elsewhere fails to link.
template const Type& PlainTypeOf<bool>();
template const Type& PlainTypeOf<char>();
template const Type& PlainTypeOf<signed char>();
template const Type& PlainTypeOf<unsigned char>();
template const Type& PlainTypeOf<short>();
template const Type& PlainTypeOf<unsigned short>();
template const Type& PlainTypeOf<int>();
template const Type& PlainTypeOf<unsigned>();
template const Type& PlainTypeOf<long>();
template const Type& PlainTypeOf<unsigned long>();
template const Type& PlainTypeOf<long long>();
template const Type& PlainTypeOf<unsigned long long>();
template const Type& PlainTypeOf<float>();
template const Type& PlainTypeOf<double>();
template const Type& PlainTypeOf<std::string>();
template const Type& PlainTypeOf<Decimal>();
template const Type& PlainTypeOf<DateTime>();
template const Type& PlainTypeOf<TimeSpan>();
template const Type& PlainTypeOf<Vector2>();
template const Type& PlainTypeOf<Vector3>();
template const Type& PlainTypeOf<Vector4>();
template const Type& PlainTypeOf<Colour>();
template const Type& PlainTypeOf<Rect>();
template const Type& PlainTypeOf<JsonText>();

// Names go first. A number needs no enumerator of that value: it is returned as it is.
std::optional<int64_t> ParseNameOrNumber(const std::vector<Enumerator>& all, std::string_view text) {
    if (const auto value = Parse(all, text)) return value;
    int64_t number = 0;
    return Engine::Parse(text, number) ? std::optional(number) : std::nullopt;
}

}  // namespace Detail

Type::~Type() = default;

// The sizes are compared first because first() must not ask for more than there is. An event of
// (int, float) fits handlers of (), (int) and (int, float), but none of (float).
bool EventType::Fits(const Handler& handler) const {
    return handler.parameters.size() <= parameters.size() &&
           std::ranges::equal(handler.parameters, parameters.first(handler.parameters.size()),
                              [](const auto* a, const auto* b) { return *a == *b; });
}

// Keeps a pointer to the description, which must outlive the field. A member with a setter loses
// its first three letters unchecked and gets a small initial: SetFog becomes fog.
Field::Field(const Detail::Member& description)
    : name(description.name),
      type(description.type),
      canGet(description.address || description.get),
      canSet(description.address || description.set),
      member(&description) {
    if (!description.set) return;
    name.erase(0, std::string_view("Set").size());
    name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
}

void Field::Get(const void* object, const Type::Visit& visit) const {
    const void* part = static_cast<const char*>(object) + offset;
    member->address ? visit(member->address(const_cast<void*>(part))) : member->get(part, visit);
}

void Field::Set(void* object, const Type::Fill& fill) const {
    void* part = static_cast<char*>(object) + offset;
    member->address ? fill(member->address(part)) : member->set(part, fill);
}

Handler::Handler(const Detail::Member& description)
    : name(description.name), parameters(description.parameters), call(description.call) {}

// Types are not checked here: the arguments must match `parameters` in order, and `object` must be
// of the record that lists the handler, as the offset counts from there.
void Handler::Call(void* object, const void* const* arguments) const {
    call(static_cast<char*>(object) + offset, arguments);
}

RecordType::RecordType(const std::type_info& type, std::span<const Detail::Member> members,
                       std::span<const Detail::Base> directBases)
    : Type(Kind::Record), id(type), name(TypeName(type)), shortName(ShortTypeName(type)) {
    // Bases come first, which puts inherited fields ahead of the own ones. A base without a
    // description is still noted for isA and Cast, but has nothing to pass on.
    for (const Detail::Base& base : directBases) {
        bases.push_back({base.id, base.offset});
        if (base.type) Inherit(static_cast<const RecordType&>(base.type()), base.offset);
    }
    for (const Detail::Member& member : members) {
        if (member.type) fields.emplace_back(member);
        if (member.call) handlers.emplace_back(member);
    }
}

// One level is enough, since a base has already gathered from its own bases. Offsets add up: a
// part at 8 in a base that lies at 16 is at 24 here.
void RecordType::Inherit(const RecordType& base, ptrdiff_t offset) {
    for (BasePart part : base.bases) {
        part.offset += offset;
        bases.push_back(part);
    }
    for (Field field : base.fields) {
        field.isInherited = true;
        field.offset += offset;
        fields.push_back(std::move(field));
    }
    for (Handler handler : base.handlers) {
        handler.offset += offset;
        handlers.push_back(std::move(handler));
    }
}

void RecordType::Register(const RecordType& type, void* (*create)()) {
    RegisteredTypes().emplace(type.id, Registered{&type, create});
    RegisteredNames()[type.name] = &type;
    if (type.shortName == type.name) return;
    const auto [found, isNew] = RegisteredNames().emplace(type.shortName, &type);
    // With A::Item and B::Item the entry for Item becomes null and stays so. Removing it instead
    // would let a third Item claim the name.
    if (!isNew && found->second != &type) found->second = nullptr;
}

const RecordType* RecordType::Find(std::string_view name) {
    const auto found = RegisteredNames().find(name);
    return found == RegisteredNames().end() ? nullptr : found->second;
}

const RecordType* RecordType::Find(const std::type_info& id) {
    const auto found = RegisteredTypes().find(id);
    return found == RegisteredTypes().end() ? nullptr : found->second.type;
}

// Raises std::out_of_range for a type that was not registered.
void* RecordType::Create() const {
    return RegisteredTypes().at(id).create();
}

// Passes over fields that can only be read, so that a getter does not hide a setter of the same
// name. Of several the first counts, an inherited one before the own.
const Field* RecordType::FindField(std::string_view fieldName) const {
    const auto found = std::ranges::find_if(
        fields, [&](const Field& field) { return field.canSet && field.name == fieldName; });
    return found == fields.end() ? nullptr : &*found;
}

const Handler* RecordType::FindHandler(std::string_view handlerName) const {
    const auto found = std::ranges::find(handlers, handlerName, &Handler::name);
    return found == handlers.end() ? nullptr : &*found;
}

bool RecordType::isA(const std::type_info& base) const {
    return id == base ||
           std::ranges::any_of(bases, [&](const BasePart& candidate) { return *candidate.id == base; });
}

void* RecordType::Cast(void* object, const std::type_info& base) const {
    if (id == base) return object;
    for (const BasePart& part : bases)
        if (*part.id == base) return static_cast<char*>(object) + part.offset;
    return nullptr;
}

std::pair<const RecordType*, const void*> RecordType::Resolve(const void* object) const {
    const auto [derivedId, address] = FindMostDerived(object);
    // An object of just this type passes before the lookup, so its type need not be registered.
    if (*derivedId == id) return {this, object};
    if (const RecordType* derived = Find(*derivedId)) return {derived, address};
    throw std::logic_error("The type is not registered: " + TypeName(*derivedId));
}

}  // namespace Engine
