#pragma once
// The descriptions of the program's own types at run time.
//
//     const Type& type = TypeOf<Player>();           // or player->GetType()
//     type.FullName();                               // "Qz.Game.Player"
//     const Field* coins = type.FindField("_coins");
//     coins->Write(*player, 5);                      // through Values (Value.h)
//     for (const Type* derived : Types::All()) …     // by name: Types::Find("Qz.Game.Player") (Types.h)
//
// A type is compared by address. `Foo`, `Ref<Foo>`, `WeakRef<Foo>` and `std::optional<Foo>` are one type, stored in
// four ways: a member has a `Storage` besides its type.
//
// Types describe themselves once, in their .cpp files: see Describe.h. A type's description is read when it is first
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
    Plain, // numbers, booleans, characters, text, points in time: they have no members
    Enumeration,
    Record,     // held by value
    Class,      // derives from Object, held by Ref
    Interface,  // held by Ref, leads back to its Object
    Array,      // Array<T>
    Collection, // lists, sets and dictionaries, held by value
    Delegate,
    GenericParameter, // stands for an argument in a generic definition
};

// How something is held in memory, apart from its type.
enum class Hold : uint8_t { InPlace, ByRef, Weakly, Optional, Anything };

// What the compiler knows of a type; the rest comes from its description.
struct TypeSeed {
    std::string_view signature; // as the compiler spells it
    TypeKind kind;
    bool isAbstract = false;
    const Storage* storage = nullptr;             // how a value of it is held; null for classes and interfaces
    void (*describe)(TypeDescription&) = nullptr; // null if the type doesn't describe itself
    void* (*fromObject)(Object*) = nullptr;       // casts any object to this class or interface; null for other types
    const Type* underlying = nullptr;             // for enumerations
    const Type* element = nullptr;                // for arrays, lists and sets
    const Type* definition = nullptr;             // for generic types; a definition points to itself
    std::span<const Type* const> arguments = {};  // for generic types
    std::span<const Hold> argumentHolds = {};     // how the generic type holds its arguments, which is part of its name
    Hold elementHold = Hold::InPlace;
};

class Type {
public:
    explicit constexpr Type(const TypeSeed& seed) : _seed(&seed) {}
    Type(const TypeSeed& seed, const TypeInfo& info)
        : _seed(&seed), _info(&info) {} // for a type that is made at run time
    Type(const Type&) = delete;

    TypeKind Kind() const noexcept { return _seed->kind; }
    bool IsHeldByRef() const noexcept { return Kind() == TypeKind::Class || Kind() == TypeKind::Interface; }
    bool IsAbstract() const noexcept { return _seed->isAbstract; }

    std::string_view Name() const;      // "Player", "Pair`2"
    std::string_view Namespace() const; // "Qz.Game"
    // With namespace and enclosing class: "Qz.Game.Player+Stats", "Qz.Pair`2<System.Int32, System.String>".
    const std::string& FullName() const;

    const Type* DeclaringType() const; // the enclosing class
    const Type* Base() const;
    std::span<const Type* const> Interfaces() const; // only those that the type itself declares
    // Whether a value of this type can be used as an `other`: the type itself, a base or an interface.
    bool IsA(const Type& other) const;

    const Type* ElementType() const noexcept { return _seed->element; }
    const Type* UnderlyingType() const noexcept { return _seed->underlying; }
    std::span<const Enumerator> Enumerators() const; // in the order of declaration
    bool IsFlags() const;                            // its enumerators are combined as bits

    bool IsGeneric() const noexcept { return _seed->definition != nullptr; }
    bool IsGenericDefinition() const noexcept { return _seed->definition == this; }
    const Type* GenericDefinition() const noexcept { return _seed->definition; }
    std::span<const Type* const> GenericArguments() const noexcept { return _seed->arguments; }

    // These list the members that the type itself declares, in the order of its description. The Find functions also
    // search its bases.
    std::span<const Field> Fields() const;
    std::span<const InjectedField> InjectedFields() const;
    std::span<const Property> Properties() const;
    std::span<const Method> Methods() const;
    std::span<const Constructor> Constructors() const;
    std::span<const Conversion> Conversions() const;
    const Field* FindField(std::string_view name) const;
    const Property* FindProperty(std::string_view name) const;
    const Method* FindMethod(std::string_view name) const; // the first of that name

    // Markup is a list of described records that are attached to the type. It is looked up by the type of the record,
    // on request also in the bases.
    std::span<const Value> Markup() const;
    template<class M> const M* FindMarkup(bool alsoOnBases = false) const;

    Value New() const;                   // created without arguments; throws if it can't be
    Value Zero() const;                  // zero, false, empty; an empty Value for types held by Ref
    Value NewSized(int32_t count) const; // an array or list of that many zero elements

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
