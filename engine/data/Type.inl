#pragma once

#include "engine/data/Enum.h"
#include "engine/data/Resources.h"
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

template <class T>
concept PlainValue = std::is_arithmetic_v<T> ||
    OneOf<T, std::string, Decimal, DateTime, TimeSpan, Vector2, Vector3, Vector4, Colour, Rect>;

/// Defined in Type.cpp for each of them.
template <PlainValue T>
const Type& PlainTypeOf();

/// The class that describes T.
template <class T>
class TypeFor;

template <class T>
concept HasType = PlainValue<T> || requires {
    sizeof(TypeFor<T>);
};

std::optional<int64_t> ParseNameOrNumber(const std::vector<Enumerator>& all, std::string_view text);

/// "SetText" gives "text".
std::string NameOfSetter(std::string_view function);

/// Depends on its arguments for the only reason that SceneObject need not be known where this stands.
template <class T, class Object = SceneObject>
void* Create() {
    if constexpr (std::is_base_of_v<Component, T>)
        return Object::template MakeComponent<T>().release();
    else
        return new T();
}

template <class T>
void ReplaceValue(void* value, const Type::Fill& fill) {
    T fresh{};
    fill(&fresh);
    *static_cast<T*>(value) = std::move(fresh);
}

template <class T>
requires std::is_enum_v<T>
class TypeFor<T> final : public ValueType {
public:
    TypeFor() : ValueType(Form::Enumerator) {}

    void Replace(void* value, const Fill& fill) const override { ReplaceValue<T>(value, fill); }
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
class TypeFor<std::vector<Element>> final : public ListType {
public:
    TypeFor() : ListType(&TypeOf<Element>) {}

    void Replace(void* value, const Fill& fill) const override {
        ReplaceValue<std::vector<Element>>(value, fill);
    }
    void ForEach(const void* list, const Visit& visit) const override {
        for (const auto& value : *static_cast<const std::vector<Element>*>(list)) visit(&value);
    }
    bool Append(void* list, size_t, const Fill& fill) const override {
        Element value{};
        fill(&value);
        static_cast<std::vector<Element>*>(list)->push_back(std::move(value));
        return true;
    }
};

template <class Element, size_t size>
class TypeFor<std::array<Element, size>> final : public ListType {
public:
    TypeFor() : ListType(&TypeOf<Element>) {}

    void Replace(void* value, const Fill& fill) const override {
        ReplaceValue<std::array<Element, size>>(value, fill);
    }
    void ForEach(const void* list, const Visit& visit) const override {
        for (const Element& value : *static_cast<const std::array<Element, size>*>(list)) visit(&value);
    }
    bool Append(void* list, size_t count, const Fill& fill) const override {
        if (count == size) return false;
        fill(&(*static_cast<std::array<Element, size>*>(list))[count]);
        return true;
    }
};

template <class Key, class Element>
class TypeFor<OrderedMap<Key, Element>> final : public MapType {
    using Map = OrderedMap<Key, Element>;

public:
    TypeFor() : MapType(static_cast<const ValueType&>(TypeOf<Key>()), &TypeOf<Element>) {}

    void Replace(void* value, const Fill& fill) const override { ReplaceValue<Map>(value, fill); }
    void ForEach(const void* map, const std::function<void(const void*, const void*)>& visit) const override {
        for (const auto& [entryKey, value] : *static_cast<const Map*>(map)) visit(&entryKey, &value);
    }
    bool Set(void* map, std::string_view text, const Fill& fill) const override {
        Key entryKey{};
        if (!key.Parse(text, &entryKey)) return false;
        fill(&(*static_cast<Map*>(map))[entryKey]);
        return true;
    }
};

template <class Element>
class TypeFor<std::optional<Element>> final : public OptionalType {
public:
    TypeFor() : OptionalType(&TypeOf<Element>, false) {}

    void Replace(void* value, const Fill& fill) const override {
        ReplaceValue<std::optional<Element>>(value, fill);
    }
    const void* Get(const void* optional) const override {
        const auto& value = *static_cast<const std::optional<Element>*>(optional);
        return value ? &*value : nullptr;
    }
    void* Create(void* optional) const override {
        return &static_cast<std::optional<Element>*>(optional)->emplace();
    }
    void Adopt(void*, void*) const override { throw std::logic_error("An optional value is no pointer"); }
};

template <class Pointer>
class OwningPointerType : public OptionalType {
    using Element = typename Pointer::element_type;

public:
    OwningPointerType() : OptionalType(&TypeOf<std::remove_const_t<Element>>, true) {}

    void Replace(void* value, const Fill& fill) const override { ReplaceValue<Pointer>(value, fill); }
    const void* Get(const void* optional) const override {
        return static_cast<const Pointer*>(optional)->get();
    }
    void* Create(void* optional) const override {
        if constexpr (std::is_default_constructible_v<Element>) {
            auto* value = new std::remove_const_t<Element>();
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
class TypeFor<std::unique_ptr<Element>> final : public OwningPointerType<std::unique_ptr<Element>> {};

template <class Element>
class TypeFor<std::shared_ptr<Element>> final : public OwningPointerType<std::shared_ptr<Element>> {};

template <Asset Element>
class TypeFor<std::shared_ptr<Element>> final : public AssetType {
public:
    void Replace(void* value, const Fill& fill) const override {
        ReplaceValue<std::shared_ptr<Element>>(value, fill);
    }
    bool Load(void* pointer, std::string_view path) const override {
        auto asset = Resources::Load<std::remove_const_t<Element>>(path);
        if (!asset) return false;
        *static_cast<std::shared_ptr<Element>*>(pointer) = std::move(asset);
        return true;
    }
};

template <class Target>
class TypeFor<Ref<Target>> final : public ReferenceType {
public:
    TypeFor() : ReferenceType(typeid(Target)) {}

    void Replace(void* value, const Fill& fill) const override { ReplaceValue<Ref<Target>>(value, fill); }
    void Set(void* reference, Removable& object) const override {
        *static_cast<Ref<Target>*>(reference) = dynamic_cast<Target&>(object);
    }
};

template <class... Arguments>
class TypeFor<Event<Arguments...>> final : public EventType {
public:
    TypeFor() : EventType({&typeid(Arguments)...}) {}

    void Replace(void* value, const Fill& fill) const override {
        ReplaceValue<Event<Arguments...>>(value, fill);
    }
    void Add(void* event, Component& owner, void* object, const Handler& handler) const override {
        static_cast<Event<Arguments...>*>(event)->Add(
            owner, [object, &handler](const Arguments&... arguments) {
                const void* const addresses[] = {&arguments..., nullptr};
                handler.call(object, addresses);
            });
    }
};

template <class T>
requires boost::describe::has_describe_members<T>::value class TypeFor<T> final : public RecordType {
public:
    TypeFor() : RecordType(typeid(T)) { AddMembersOf<T>(); }

    void Replace([[maybe_unused]] void* value, [[maybe_unused]] const Fill& fill) const override {
        if constexpr (std::is_default_constructible_v<T> && std::is_move_assignable_v<T>)
            ReplaceValue<T>(value, fill);
        else
            throw std::logic_error("Objects of this type cannot be replaced: " + name);
    }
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

    // Bases first, so that fields stand in the order in which an object holds them.
    template <class Class>
    void AddMembersOf() {
        using namespace boost::describe;
        AddBases(describe_bases<Class, mod_any_access>());
        AddMembers<!std::is_same_v<Class, T>>(describe_members<Class, mod_any_access | mod_any_member>());
    }

    template <template <class...> class List, class... Bases>
    void AddBases(List<Bases...>) {
        (AddBase<typename Bases::type>(), ...);
    }
    template <class Base>
    void AddBase() {
        bases.push_back({&typeid(Base),
                         [](void* object) -> void* { return static_cast<Base*>(static_cast<T*>(object)); }});
        if constexpr (boost::describe::has_describe_members<Base>::value) AddMembersOf<Base>();
    }

    template <bool isInherited, template <class...> class List, class... Members>
    void AddMembers(List<Members...>) {
        (AddMember<Members, isInherited>(Members::pointer), ...);
    }

    template <class Member, bool isInherited, class Class, class Value>
    requires std::is_object_v<Value>
    void AddMember(Value Class::*) {
        fields.push_back(
            {Member::name, &TypeOf<Value>, isInherited,
             [](const void* object, const Visit& visit) {
                 visit(&(static_cast<const T*>(object)->*Member::pointer));
             },
             [](void* object, const Fill& fill) { fill(&(static_cast<T*>(object)->*Member::pointer)); }});
    }

    template <class Member, bool isInherited, class Class, class Value>
    requires(!std::is_void_v<Value>) void AddMember(Value (Class::*)() const) {
        fields.push_back({Member::name, &TypeOf<std::remove_cvref_t<Value>>, isInherited,
                          [](const void* object, const Visit& visit) {
                              const auto& value = (static_cast<const T*>(object)->*Member::pointer)();
                              visit(&value);
                          },
                          nullptr});
    }

    template <class Member, bool isInherited, class Class, class... Parameters>
    void AddMember(void (Class::*)(Parameters...)) {
        AddHandler<Member, Parameters...>(std::index_sequence_for<Parameters...>());
        if constexpr (std::string_view(Member::name).starts_with("Set") && sizeof...(Parameters) == 1)
            AddSetter<Member, isInherited, std::remove_cvref_t<Parameters>...>();
    }

    template <class Member, class... Parameters, size_t... indices>
    void AddHandler(std::index_sequence<indices...>) {
        handlers.push_back(
            {Member::name,
             {&typeid(Parameters)...},
             [](void* object, [[maybe_unused]] const void* const* arguments) {
                 (static_cast<T*>(object)->*Member::pointer)(
                     *static_cast<const std::remove_cvref_t<Parameters>*>(arguments[indices])...);
             }});
    }

    template <class Member, bool isInherited, class Value>
    void AddSetter() {
        if constexpr (HasType<Value>)
            fields.push_back({NameOfSetter(Member::name), &TypeOf<Value>, isInherited, nullptr,
                              [](void* object, const Fill& fill) {
                                  Value value{};
                                  fill(&value);
                                  (static_cast<T*>(object)->*Member::pointer)(value);
                              }});
    }
};

}  // namespace Detail

template <class T>
const Type& TypeOf() {
    if constexpr (Detail::PlainValue<T>) {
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
