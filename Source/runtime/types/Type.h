#pragma once
// Run-time descriptions of the program's types.
//
//     const Type& type = TypeOf<Player>();           // or player->GetType()
//     type.FullName();                               // "Qz.Game.Player"
//     const Field* coins = type.FindField("_coins");
//     coins->Write(*player, 5);                      // through Values (Value.h)
//     for (const Type* derived : Types::All()) …     // by name: Types::Find("Qz.Game.Player") (Types.h)
//
// Types are compared by address. `Foo`, `Ref<Foo>`, `WeakRef<Foo>` and `std::optional<Foo>` are the same type, stored
// in four different ways. This is why a member has a `Storage` in addition to its type.
//
// Types describe themselves once, in their .cpp files: see Describe.h. A description is evaluated when it is first
// needed, so TypeOf<T>() costs nothing and may be used anywhere, even inside a description.
#include <atomic>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Qz {

class Object;
class Type;
class Value;
struct Constructor;
struct Conversion;
struct Enumerator;
struct Field;
struct InjectedField;
struct Method;
struct Property;
struct Storage;
struct TypeInfo;
class TypeDescription;

enum class TypeKind : uint8_t {
    Plain, // numbers, booleans, characters, strings, dates and times; without members
    Enumeration,
    Record,     // held by value
    Class,      // derives from Object, held by Ref
    Interface,  // held by Ref, can be cast to its Object
    Array,      // Array<T>
    Collection, // lists, sets and dictionaries, held by value
    Delegate,
    GenericParameter, // stands for an argument in a generic definition
};

// How a value is held in memory, independent of its type.
enum class Hold : uint8_t { InPlace, ByRef, Weakly, Optional, Anything };

// The compile-time information about a type. All other information comes from its description.
struct TypeSeed {
    std::string_view signature; // the compiler's spelling of the type
    TypeKind kind;
    bool isAbstract = false;
    const Storage* storage = nullptr;             // how values of the type are stored; null for classes and interfaces
    void (*describe)(TypeDescription&) = nullptr; // null if the type doesn't describe itself
    void* (*fromObject)(Object*) = nullptr;       // casts any object to this class or interface; null for other types
    const Type* underlying = nullptr;             // for enumerations
    const Type* element = nullptr;                // for arrays, lists and sets
    const Type* definition = nullptr;             // for generic types; a definition points to itself
    std::span<const Type* const> arguments = {};  // for generic types
    std::span<const Hold> argumentHolds = {};     // for generic types: how the arguments are held; affects the name
    Hold elementHold = Hold::InPlace;
};

class Type {
public:
    explicit constexpr Type(const TypeSeed& seed) : _seed(&seed) {}
    // Creates a type at run time.
    Type(const TypeSeed& seed, const TypeInfo& info) : _seed(&seed), _info(&info) {}
    Type(const Type&) = delete;

    TypeKind Kind() const noexcept { return _seed->kind; }
    bool IsHeldByRef() const noexcept { return Kind() == TypeKind::Class || Kind() == TypeKind::Interface; }
    bool IsAbstract() const noexcept { return _seed->isAbstract; }

    std::string_view Name() const;      // "Player", "Pair`2"
    std::string_view Namespace() const; // "Qz.Game"
    // Returns the name with namespace and enclosing class: "Qz.Game.Player+Stats", "Qz.Pair`2<System.Int32,
    // System.String>".
    const std::string& FullName() const;

    const Type* DeclaringType() const; // the enclosing class
    const Type* Base() const;
    std::span<const Type* const> Interfaces() const; // only the interfaces that the type itself declares
    // Returns whether `other` is this type, one of its bases, or one of its interfaces.
    bool IsA(const Type& other) const;

    const Type* ElementType() const noexcept { return _seed->element; }
    const Type* UnderlyingType() const noexcept { return _seed->underlying; }
    std::span<const Enumerator> Enumerators() const; // in the order of declaration
    bool IsFlags() const;                            // whether the enumerators are bit flags

    bool IsGeneric() const noexcept { return _seed->definition != nullptr; }
    bool IsGenericDefinition() const noexcept { return _seed->definition == this; }
    const Type* GenericDefinition() const noexcept { return _seed->definition; }
    std::span<const Type* const> GenericArguments() const noexcept { return _seed->arguments; }

    // Returns the members that the type itself declares, in the order of its description. The Find functions also
    // search its bases.
    std::span<const Field> Fields() const;
    std::span<const InjectedField> InjectedFields() const;
    std::span<const Property> Properties() const;
    std::span<const Method> Methods() const;
    std::span<const Constructor> Constructors() const;
    std::span<const Conversion> Conversions() const;
    const Field* FindField(std::string_view name) const;
    const Property* FindProperty(std::string_view name) const;
    const Method* FindMethod(std::string_view name) const; // the first method with that name

    // Markup consists of records that are attached to the type. FindMarkup finds a record by its type, optionally also
    // in the bases.
    std::span<const Value> Markup() const;
    template<class M> const M* FindMarkup(bool alsoOnBases = false) const;

    Value New() const;                   // creates an instance without arguments; throws if that isn't possible
    Value Zero() const;                  // zero, false, empty; an empty Value for types held by Ref
    Value NewSized(int32_t count) const; // an array or list of `count` zero elements

    const TypeSeed& Seed() const noexcept { return *_seed; }
    const Storage* ValueStorage() const noexcept { return _seed->storage; }

private:
    const TypeInfo& Info() const {
        const TypeInfo* info = _info.load(std::memory_order_acquire);
        return info ? *info : Build();
    }
    const TypeInfo& Build() const;

    const TypeSeed* _seed;
    mutable std::atomic<const TypeInfo*> _info{nullptr};
};

// Returns the type of T. How T is held doesn't matter: TypeOf<Ref<Foo>>() is TypeOf<Foo>().
template<class T> constexpr const Type& TypeOf() noexcept;

} // namespace Qz
