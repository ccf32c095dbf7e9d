#pragma once

#include "engine/data/Describe.h"

#include <cstddef>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

namespace Engine {

class Component;
class Removable;

/// What the program knows of a type while it runs, made from the type's one description. Whatever reads or
/// writes data by name works on this, as ordinary code that never sees the type itself. A value is passed by
/// its address, which must lead to a value of this very type.
class Type {
public:
    enum class Kind { Value, Record, List, Map, Optional, Asset, Reference, Event };
    using Visit = std::function<void(const void* value)>;
    using Fill = std::function<void(void* value)>;

    explicit Type(Kind typeKind) : kind(typeKind) {}
    Type(const Type&) = delete;
    virtual ~Type();

    const Kind kind;

    /// Makes a default value.
    virtual std::shared_ptr<void> New() const = 0;
    /// Replaces a value by what `fill` makes of a default one. When that raises an exception, the old one
    /// stays.
    virtual void Replace(void* value, const Fill& fill) const = 0;
};

/// The description of a type. Known are: true and false, numbers, Decimal, text, DateTime, TimeSpan, vectors,
/// rectangles, colours, JsonText; described classes and enums; std::vector, std::array and OrderedMap of
/// them; std::optional, std::unique_ptr and std::shared_ptr; and, for templates, Ref, Event and
/// std::shared_ptr to assets.
template <class T>
const Type& TypeOf();

/// A single value, which has a text form.
class ValueType : public Type {
public:
    enum class Form { Flag, Integer, Number, Text, Enumerator, Json };

    explicit ValueType(Form valueForm) : Type(Kind::Value), form(valueForm) {}

    const Form form;

    virtual std::string ToText(const void* value) const = 0;
    /// False when the text stands for no value; the old one stays then.
    virtual bool Parse(std::string_view text, void* value) const = 0;
};

/// std::vector and std::array.
class ListType : public Type {
public:
    explicit ListType(const Type& (*element)()) : Type(Kind::List), element(element) {}

    const Type& (*const element)();

    virtual void ForEach(const void* list, const Visit& visit) const = 0;
    /// Adds an element behind the ones so far, of which there are `count`. False when the list is full.
    virtual bool Append(void* list, size_t count, const Fill& fill) const = 0;
};

/// OrderedMap.
class MapType : public Type {
public:
    MapType(const ValueType& mapKey, const Type& (*element)())
        : Type(Kind::Map), key(mapKey), element(element) {}

    const ValueType& key;
    const Type& (*const element)();

    virtual void ForEach(const void* map,
                         const std::function<void(const void* key, const void* value)>& visit) const = 0;
    /// Sets the value of a key. False when the text stands for no key.
    virtual bool Set(void* map, std::string_view key, const Fill& fill) const = 0;
};

class RecordType;

/// A value that may be absent: std::optional, or an owning pointer, whose object may be of a derived type.
class OptionalType : public Type {
public:
    OptionalType(const Type& (*element)(), bool holdsDerived)
        : Type(Kind::Optional), element(element), holdsDerived(holdsDerived) {}

    const Type& (*const element)();
    const bool holdsDerived;  ///< a pointer to a class that can be deleted by its base

    /// The value; none when it is absent.
    virtual const void* Get(const void* optional) const = 0;
    /// Makes a new value and returns it; none when the declared type has no objects of its own.
    virtual void* Create(void* optional) const = 0;
    /// Lets a pointer take over an object, which may be of a derived type where it holds such.
    virtual void Adopt(void* pointer, void* object) const = 0;
};

/// Ref<T>.
class ReferenceType : public Type {
public:
    explicit ReferenceType(const std::type_info& type) : Type(Kind::Reference), target(type) {}

    const std::type_info& target;

    /// Raises std::bad_cast when the target is of another type.
    virtual void Set(void* reference, Removable& target) const = 0;
};

/// A shared pointer to something that Resources loads.
class AssetType : public Type {
public:
    AssetType() : Type(Kind::Asset) {}

    virtual bool Exists(std::string_view path) const = 0;
    /// Makes the pointer none when there is no such asset.
    virtual void Load(void* pointer, std::string_view path) const = 0;
};

namespace Detail {
struct Member;
struct Base;
}  // namespace Detail

/// Something that a described class holds or gives under a name.
class Field {
public:
    explicit Field(const Detail::Member& description);

    std::string name;
    const Type& (*type)();  ///< a function, since a record may hold records of its own type
    bool isInherited = false;
    bool canGet;
    bool canSet;

    void Get(const void* object, const Type::Visit& visit) const;
    void Set(void* object, const Type::Fill& fill) const;

private:
    friend class RecordType;

    const Detail::Member* member;
    ptrdiff_t offset = 0;  ///< of the class that lists the field, in the object
};

/// A function of a described class that returns nothing.
class Handler {
public:
    explicit Handler(const Detail::Member& description);

    std::string_view name;
    std::span<const std::type_info* const> parameters;

    /// Takes the address of each argument.
    void Call(void* object, const void* const* arguments) const;

private:
    friend class RecordType;

    void (*call)(void* object, const void* const* arguments);
    ptrdiff_t offset = 0;
};

/// Event<...>.
class EventType : public Type {
public:
    explicit EventType(std::span<const std::type_info* const> types) : Type(Kind::Event), parameters(types) {}

    const std::span<const std::type_info* const> parameters;

    /// Whether a handler can take what the event hands over; it may leave out the last ones.
    bool Fits(const Handler& handler) const;
    /// Calls a handler of a component each time, for as long as the component exists.
    virtual void Add(void* event, Component& owner, void* object, const Handler& handler) const = 0;
};

/// A described class.
class RecordType : public Type {
public:
    const std::type_info& id;
    const std::string name;       ///< with its namespaces: "Engine::Scene"
    const std::string shortName;  ///< "Scene"
    std::vector<Field> fields;    ///< in the order of the description, inherited ones first
    std::vector<Handler> handlers;

    /// The registered type of that name; the short name is enough where only one has it. None when there is
    /// none.
    static const RecordType* Find(std::string_view name);
    static const RecordType* Find(const std::type_info& id);

    const Field* FindField(std::string_view name) const;  ///< one that can be set
    const Handler* FindHandler(std::string_view name) const;

    /// Whether the class is the given one or derives from it.
    bool isA(const std::type_info& base) const;
    /// The part of an object that is of a base class; none when it has none.
    void* Cast(void* object, const std::type_info& base) const;

    /// The object's own type and address, which differ from this one when it is of a derived type. That must
    /// be registered, else std::logic_error is raised.
    std::pair<const RecordType*, const void*> Resolve(const void* object) const;

    /// Makes an object of this type, which must be registered. The caller owns it.
    void* Create() const;

    /// Tells an object that all its fields have been read.
    virtual void FinishReading(void* object) const = 0;

protected:
    RecordType(const std::type_info& type, std::span<const Detail::Member> members,
               std::span<const Detail::Base> directBases);
    virtual std::pair<const std::type_info*, const void*> FindMostDerived(const void* object) const = 0;

private:
    template <class... Types>
    friend bool RegisterTypes();
    static void Register(const RecordType& type, void* (*create)());

    void Inherit(const RecordType& base, ptrdiff_t offset);

    struct BasePart {
        const std::type_info* id;
        ptrdiff_t offset;
    };
    std::vector<BasePart> bases;  ///< also the bases of bases
};

}  // namespace Engine

#include "engine/data/Type.inl"

/// Makes described classes known by name, so that templates and JSON can create them. Stands in the classes'
/// .cpp.
#define ENGINE_TYPE(...) \
    [[maybe_unused]] static const bool areTypesRegistered = ::Engine::RegisterTypes<__VA_ARGS__>();
