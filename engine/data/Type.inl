#pragma once

#include "engine/data/Enum.h"
#include "engine/data/Resources.h"
#include "engine/data/TypeName.h"
#include "engine/math/Vector.h"

#include <array>
#include <memory>
#include <optional>
#include <stdexcept>
#include <type_traits>

#include <boost/describe/bases.hpp>
#include <boost/describe/members.hpp>

namespace Engine {

struct Colour;
struct DateTime;
struct JsonText;
struct Rect;
struct TimeSpan;
class Decimal;
class SceneObject;
template <class T>
class Ref;
template <class... Arguments>
class Event;
template <class Key, class Value>
class OrderedMap;

namespace Detail {

template <class T, class... Others>
concept OneOf = (std::is_same_v<T, Others> || ...);

/// Types that Type.cpp describes.
template <class T>
concept Plain = std::is_arithmetic_v<T> ||
    OneOf<T, std::string, Decimal, DateTime, TimeSpan, Vector2, Vector3, Vector4, Colour, Rect, JsonText>;
template <class T>
concept Enumeration = std::is_enum_v<T>;
template <class T>
concept Described = boost::describe::has_describe_members<T>::value;

template <Plain T>
const Type& PlainTypeOf();

/// The class that describes any other type.
template <class T>
class TypeFor;
template <class T>
concept HasType = Plain<T> || requires {
    sizeof(TypeFor<T>);
};

template <class... Parameters>
inline constexpr std::array<const std::type_info*, sizeof...(Parameters)> typesOf{&typeid(Parameters)...};

/// What all values of T have in common, added to the kind of type that it is.
template <class T, class Kind>
class Common : public Kind {
public:
    using Kind::Kind;

    std::shared_ptr<void> New() const override {
        if constexpr (std::is_default_constructible_v<T>)
            return std::make_shared<T>();
        else
            throw std::logic_error("There is no default value of " + TypeName<T>());
    }
    void Replace([[maybe_unused]] void* value, [[maybe_unused]] const Type::Fill& fill) const override {
        if constexpr (std::is_default_constructible_v<T> && std::is_move_assignable_v<T>) {
            T fresh{};
            fill(&fresh);
            *static_cast<T*>(value) = std::move(fresh);
        } else {
            throw std::logic_error("There is no replacing a " + TypeName<T>());
        }
    }
};

std::optional<int64_t> ParseNameOrNumber(const std::vector<Enumerator>& all, std::string_view text);

template <Enumeration T>
class TypeFor<T> final : public Common<T, ValueType> {
public:
    TypeFor() : TypeFor::Common(ValueType::Form::Enumerator) {}

    std::string ToText(const void* value) const override {
        return Engine::NameOf(*static_cast<const T*>(value));
    }
    bool Parse(std::string_view text, void* value) const override {
        const auto number = ParseNameOrNumber(EnumeratorsOf<T>(), text);
        if (!number || static_cast<int64_t>(static_cast<T>(*number)) != *number) return false;
        *static_cast<T*>(value) = static_cast<T>(*number);
        return true;
    }
};

template <class Element>
class TypeFor<std::vector<Element>> final : public Common<std::vector<Element>, ListType> {
    using List = std::vector<Element>;

public:
    TypeFor() : TypeFor::Common(&TypeOf<Element>) {}

    void ForEach(const void* list, const Type::Visit& visit) const override {
        for (const auto& value : *static_cast<const List*>(list)) visit(&value);
    }
    bool Append(void* list, size_t, const Type::Fill& fill) const override {
        Element value{};
        fill(&value);
        static_cast<List*>(list)->push_back(std::move(value));
        return true;
    }
};

template <class Element, size_t size>
class TypeFor<std::array<Element, size>> final : public Common<std::array<Element, size>, ListType> {
    using List = std::array<Element, size>;

public:
    TypeFor() : TypeFor::Common(&TypeOf<Element>) {}

    void ForEach(const void* list, const Type::Visit& visit) const override {
        for (const Element& value : *static_cast<const List*>(list)) visit(&value);
    }
    bool Append(void* list, size_t count, const Type::Fill& fill) const override {
        if (count == size) return false;
        fill(&(*static_cast<List*>(list))[count]);
        return true;
    }
};

template <class Key, class Element>
class TypeFor<OrderedMap<Key, Element>> final : public Common<OrderedMap<Key, Element>, MapType> {
    using Map = OrderedMap<Key, Element>;

public:
    TypeFor() : TypeFor::Common(static_cast<const ValueType&>(TypeOf<Key>()), &TypeOf<Element>) {}

    void ForEach(const void* map, const std::function<void(const void*, const void*)>& visit) const override {
        for (const auto& [entryKey, value] : *static_cast<const Map*>(map)) visit(&entryKey, &value);
    }
    bool Set(void* map, std::string_view text, const Type::Fill& fill) const override {
        Key entryKey{};
        if (!this->key.Parse(text, &entryKey)) return false;
        fill(&(*static_cast<Map*>(map))[entryKey]);
        return true;
    }
};

template <class Element>
class TypeFor<std::optional<Element>> final : public Common<std::optional<Element>, OptionalType> {
    using Optional = std::optional<Element>;

public:
    TypeFor() : TypeFor::Common(&TypeOf<Element>, false) {}

    const void* Get(const void* optional) const override {
        const auto& value = *static_cast<const Optional*>(optional);
        return value ? &*value : nullptr;
    }
    void* Create(void* optional) const override { return &static_cast<Optional*>(optional)->emplace(); }
    void Adopt(void*, void*) const override { throw std::logic_error("An optional value is no pointer"); }
};

template <class Pointer>
class PointerType : public Common<Pointer, OptionalType> {
    using Element = typename Pointer::element_type;
    using Plain = std::remove_const_t<Element>;

public:
    PointerType() : PointerType::Common(&TypeOf<Plain>, std::has_virtual_destructor_v<Plain>) {}

    const void* Get(const void* optional) const override {
        return static_cast<const Pointer*>(optional)->get();
    }
    void* Create([[maybe_unused]] void* optional) const override {
        if constexpr (std::is_default_constructible_v<Plain>) {
            auto* value = new Plain();
            static_cast<Pointer*>(optional)->reset(value);
            return value;
        } else {
            return nullptr;
        }
    }
    void Adopt(void* pointer, void* object) const override {
        static_cast<Pointer*>(pointer)->reset(static_cast<Element*>(object));
    }
};

template <class Element>
class TypeFor<std::unique_ptr<Element>> final : public PointerType<std::unique_ptr<Element>> {};

template <class Element>
class TypeFor<std::shared_ptr<Element>> final : public PointerType<std::shared_ptr<Element>> {};

template <Asset Element>
class TypeFor<std::shared_ptr<Element>> final : public Common<std::shared_ptr<Element>, AssetType> {
    using Plain = std::remove_const_t<Element>;

public:
    bool Exists(std::string_view path) const override { return Resources::Exists<Plain>(path); }
    void Load(void* pointer, std::string_view path) const override {
        *static_cast<std::shared_ptr<Element>*>(pointer) = Resources::Load<Plain>(path);
    }
};

template <class Target>
class TypeFor<Ref<Target>> final : public Common<Ref<Target>, ReferenceType> {
public:
    TypeFor() : TypeFor::Common(typeid(Target)) {}

    void Set(void* reference, Removable& object) const override {
        *static_cast<Ref<Target>*>(reference) = dynamic_cast<Target&>(object);
    }
};

template <class... Arguments>
class TypeFor<Event<Arguments...>> final : public Common<Event<Arguments...>, EventType> {
public:
    TypeFor() : TypeFor::Common(typesOf<Arguments...>) {}

    void Add(void* event, Component& owner, void* object, const Handler& handler) const override {
        const auto call = [object, &handler](const Arguments&... arguments) {
            const void* const addresses[] = {&arguments..., nullptr};
            handler.Call(object, addresses);
        };
        static_cast<Event<Arguments...>*>(event)->Add(owner, call);
    }
};

// --- Described classes. The compiler lays down tables; all code but the smallest is in Type.cpp, since there
// are thousands of entries.

/// One entry of a class's description, with what its kind needs.
struct Member {
    std::string_view name;
    const Type& (*type)() = nullptr;
    void* (*address)(void* object) = nullptr;                             // of a field
    void (*get)(const void* object, const Type::Visit& visit) = nullptr;  // of a value function
    void (*set)(void* object, const Type::Fill& fill) = nullptr;          // of a setter
    std::span<const std::type_info* const> parameters = {};               // of a handler
    void (*call)(void* object, const void* const* arguments) = nullptr;   // of a handler
};

struct Base {
    const std::type_info* id;
    const Type& (*type)();  // none when it is not described
    ptrdiff_t offset;
};

/// Makes the entry of a member that the class T lists.
template <class T, auto pointer>
struct MemberOf {
    template <class Class, class Value>
    static constexpr Member Make(std::string_view name, Value Class::*) {
        return {.name = name, .type = &TypeOf<Value>, .address = &Address};
    }
    template <class Class, class Value>
    static constexpr Member Make(std::string_view name, Value (Class::*)() const) {
        return {.name = name, .type = &TypeOf<std::remove_cvref_t<Value>>, .get = &Get};
    }
    template <class Class, class... Parameters>
    static constexpr Member Make(std::string_view name, void (Class::*)(Parameters...)) {
        Member member{
            .name = name,
            .parameters = typesOf<Parameters...>,
            .call = &Call<std::index_sequence_for<Parameters...>, std::remove_cvref_t<Parameters>...>};
        if constexpr (sizeof...(Parameters) == 1 && (HasType<std::remove_cvref_t<Parameters>> && ...)) {
            if (name.starts_with("Set")) {
                member.type = (&TypeOf<std::remove_cvref_t<Parameters>>, ...);
                member.set = (&Set<std::remove_cvref_t<Parameters>>, ...);
            }
        }
        return member;
    }

private:
    static void* Address(void* object) { return &(static_cast<T*>(object)->*pointer); }

    static void Get(const void* object, const Type::Visit& visit) {
        const auto& value = (static_cast<const T*>(object)->*pointer)();
        visit(&value);
    }

    template <class Value>
    static void Set(void* object, const Type::Fill& fill) {
        Value value{};
        fill(&value);
        (static_cast<T*>(object)->*pointer)(value);
    }

    template <class Indices, class... Values>
    static void Call(void* object, const void* const* arguments) {
        [&]<size_t... indices>(std::index_sequence<indices...>) {
            (static_cast<T*>(object)->*pointer)(*static_cast<const Values*>(arguments[indices])...);
        }
        (Indices());
    }
};

template <class T, template <class...> class List, class... Descriptors>
std::span<const Member> MembersOf(List<Descriptors...>) {
    static constexpr std::array<Member, sizeof...(Descriptors)> members{
        MemberOf<T, Descriptors::pointer>::Make(Descriptors::name, Descriptors::pointer)...};
    return members;
}

template <class T, class BaseClass>
Base BaseOf() {
    // A base is always as far into an object; none need stand at this place.
    T* const object = reinterpret_cast<T*>(alignof(std::max_align_t));
    const auto offset =
        reinterpret_cast<char*>(static_cast<BaseClass*>(object)) - reinterpret_cast<char*>(object);
    if constexpr (Described<BaseClass>)
        return {&typeid(BaseClass), &TypeOf<BaseClass>, offset};
    else
        return {&typeid(BaseClass), nullptr, offset};
}

template <class T, template <class...> class List, class... Descriptors>
std::vector<Base> BasesOf(List<Descriptors...>) {
    return {BaseOf<T, typename Descriptors::type>()...};
}

template <Described T>
class TypeFor<T> final : public Common<T, RecordType> {
    static constexpr unsigned all = boost::describe::mod_any_access | boost::describe::mod_any_member;

public:
    TypeFor()
        : TypeFor::Common(typeid(T), MembersOf<T>(boost::describe::describe_members<T, all>()),
                          BasesOf<T>(boost::describe::describe_bases<T, all>())) {}

    void FinishReading([[maybe_unused]] void* object) const override {
        if constexpr (requires(T & record) { record.OnRead(); }) static_cast<T*>(object)->OnRead();
    }

private:
    std::pair<const std::type_info*, const void*> FindMostDerived(const void* object) const override {
        if constexpr (std::is_polymorphic_v<T>) {
            const T* record = static_cast<const T*>(object);
            return {&typeid(*record), dynamic_cast<const void*>(record)};
        } else {
            return {&typeid(T), object};
        }
    }
};

/// Depends on its arguments for the only reason that SceneObject need not be known where this stands.
template <class T, class Object = SceneObject>
void* Create() {
    if constexpr (std::is_base_of_v<Component, T>)
        return Object::template MakeComponent<T>().release();
    else
        return new T();
}

}  // namespace Detail

template <class T>
const Type& TypeOf() {
    if constexpr (Detail::Plain<T>) {
        return Detail::PlainTypeOf<T>();
    } else {
        static_assert(Detail::HasType<T>, "This type has no description: see Describe.h");
        static const Detail::TypeFor<T> type;
        return type;
    }
}

template <class... Types>
bool RegisterTypes() {
    (RecordType::Register(static_cast<const RecordType&>(TypeOf<Types>()), &Detail::Create<Types>), ...);
    return true;
}

}  // namespace Engine
