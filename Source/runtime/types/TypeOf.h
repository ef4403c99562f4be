#pragma once
// Creates the Type of every C++ type for which TypeOf is used. The compile-time information is stored in a constant, so
// no code runs at startup, and TypeOf<T>() is just an address. Include Ref.h instead of this header.
#include "runtime/types/Type.h"

#include <array>
#include <concepts>
#include <cstddef>
#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>

namespace Qz {

template<class T> class Ref;
template<class T> class WeakRef;
template<class T> struct Array;
template<class T> struct StorageOf; // in Storage.h
template<class Signature> class Delegate;
template<class K, class V, class Hasher, class Equality> class Dictionary;
template<class T, class Hasher, class Equality> class HashSet;

// Stands for argument N in the description of a generic class: Pair<Param<0>, Param<1>>.
template<size_t N> struct Param {
    bool operator==(const Param&) const = default;
    int32_t GetHashCode() const { return 0; }
};

// The functions with which `Describe(DescriptionOf<T>&)` describes a type. For examples, see Describe.h.
class TypeDescription {
public:
    explicit TypeDescription(TypeInfo& info) : _info(info) {}

    template<class B> TypeDescription& Base();
    template<class I> TypeDescription& Implements();
    template<class Outer> TypeDescription& Inside();
    TypeDescription& Name(std::string name); // only needed if it differs from the C++ name
    TypeDescription& Namespace(std::string name);
    TypeDescription& Flags();
    template<class M> TypeDescription& Mark(M markup);

    template<class C, class F> Qz::Field& Field(std::string name, F C::*member);
    Qz::Field& Field(std::string name, const Storage& storage, size_t offset);
    // Describes members into which a container injects services, based on the members' types. With InjectsIfThere, a
    // member stays empty if there is no such service.
    template<class... Members> TypeDescription& Injects(Members... members);
    template<class... Members> TypeDescription& InjectsIfThere(Members... members);
    template<class Function>
    Qz::Method& Method(std::string name, Function function, std::vector<std::string> parameters = {});
    template<class Getter> Qz::Property& Property(std::string name, Getter getter);
    template<class Getter, class Setter> Qz::Property& Property(std::string name, Getter getter, Setter setter);
    template<class F> Qz::Constructor& Factory(F factory, std::vector<std::string> parameters = {});
    template<class Function> Qz::Conversion& Implicit(Function function);
    template<class Function> Qz::Conversion& Explicit(Function function);
    template<class E> TypeDescription& Enumerator(std::string name, E value);

protected:
    TypeInfo& _info;

private:
    template<class C, class F> void AddInjected(F C::*member, bool isOptional);
    void AddInjected(const Storage& storage, size_t offset, bool isOptional);
    Qz::Method& AddMethod(Qz::Method method, std::string name, std::vector<std::string> parameters);
    Qz::Property& AddProperty(std::string name, Qz::Method getter);
    Qz::Property& AddSetter(Qz::Property& property, Qz::Method setter);
    Qz::Constructor& AddConstructor(Qz::Method factory, std::vector<std::string> parameters);
    Qz::Conversion& AddConversion(Qz::Method function, bool isImplicit);
    TypeDescription& AddEnumerator(std::string name, int64_t value);
};

template<class T> class DescriptionOf : public TypeDescription {
public:
    using TypeDescription::TypeDescription;
    // Describes the public constructor that takes these arguments.
    template<class... Args> Qz::Constructor& Constructor(std::vector<std::string> parameters = {});
};
template<class... T> void Describe(DescriptionOf<std::tuple<T...>>& type);

namespace Detail {

template<class T> struct Bare {
    using Type = T;
};
template<class T> struct Bare<Ref<T>> {
    using Type = std::remove_cv_t<T>;
};
template<class T> struct Bare<WeakRef<T>> {
    using Type = std::remove_cv_t<T>;
};
template<class T> struct Bare<std::optional<T>> : Bare<T> {};
// A Value may hold anything.
template<> struct Bare<Value> {
    using Type = Object;
};

template<class S> inline constexpr Hold cHold = Hold::InPlace;
template<class T> inline constexpr Hold cHold<Ref<T>> = Hold::ByRef;
template<class T> inline constexpr Hold cHold<WeakRef<T>> = Hold::Weakly;
template<class T> inline constexpr Hold cHold<std::optional<T>> = Hold::Optional;
template<> inline constexpr Hold cHold<Value> = Hold::Anything;

template<class T> constexpr std::string_view Signature() {
    std::string_view text = __PRETTY_FUNCTION__; // "… Signature() [T = Qz::Player]"
    size_t start = text.find("T = ") + 4;
    return text.substr(start, text.size() - start - 1);
}

// A class is described by a static member function, an enumeration by a free function in the same namespace.
template<class T>
concept HasOwnDescription = requires(DescriptionOf<T>& d) { T::Describe(d); };
template<class T>
concept HasFreeDescription = requires(DescriptionOf<T>& d) { Describe(d); };

template<class T> void RunDescription(TypeDescription& description) {
    auto& own = static_cast<DescriptionOf<T>&>(description);
    if constexpr (HasOwnDescription<T>)
        T::Describe(own);
    else if constexpr (HasFreeDescription<T>)
        Describe(own);
}

// The definition and the arguments of a generic type. The definition is the same template with the arguments Param<0>,
// Param<1>, and so on.
template<class... Args> struct ArgumentList {
    static constexpr std::array<const Type*, sizeof...(Args)> cTypes{&TypeOf<Args>()...};
    static constexpr std::array<Hold, sizeof...(Args)> cHolds{cHold<Args>...};
};
template<class T> struct GenericForm {
    using Definition = void;
};
template<class T, template<class...> class G, class... Args> struct GenericFormOver {
    template<size_t... N> static G<Param<N>...> DefinitionOver(std::index_sequence<N...>);
    using Definition = decltype(DefinitionOver(std::index_sequence_for<Args...>()));
    using Arguments = ArgumentList<Args...>;
};
template<template<class...> class G, class... Args>
struct GenericForm<G<Args...>> : GenericFormOver<G<Args...>, G, Args...> {};
template<class C, class Traits, class A> struct GenericForm<std::basic_string<C, Traits, A>> {
    using Definition = void;
};
template<class T, class A> struct GenericForm<std::vector<T, A>> {
    using Definition = std::vector<Param<0>>;
    using Arguments = ArgumentList<T>;
};
template<class T, class H, class E> struct GenericForm<HashSet<T, H, E>> {
    using Definition = HashSet<Param<0>, H, E>;
    using Arguments = ArgumentList<T>;
};
template<class K, class V, class H, class E> struct GenericForm<Dictionary<K, V, H, E>> {
    using Definition = Dictionary<Param<0>, Param<1>, H, E>;
    using Arguments = ArgumentList<K, V>;
};
template<class T> struct GenericForm<Array<T>> { // arrays are named after their elements
    using Definition = void;
};
template<class R, class... Args> struct GenericForm<Delegate<R(Args...)>> {
    template<size_t... N> static Delegate<Param<sizeof...(N)>(Param<N>...)> DefinitionOver(std::index_sequence<N...>);
    using Definition = decltype(DefinitionOver(std::index_sequence_for<Args...>()));
    using Arguments = ArgumentList<Args..., R>;
};
template<class... Args> struct GenericForm<Delegate<void(Args...)>> {
    template<size_t... N> static Delegate<void(Param<N>...)> DefinitionOver(std::index_sequence<N...>);
    using Definition = decltype(DefinitionOver(std::index_sequence_for<Args...>()));
    using Arguments = ArgumentList<Args...>;
};

// A generic definition, such as Pair<Param<0>, Param<1>>, has no objects. A cast to it might not even compile: if the
// class is final, newer compilers instantiate its functions, and these may be invalid for a Param.
template<class T> void* FromObject(Object* object) {
    if constexpr (std::same_as<T, typename GenericForm<T>::Definition>)
        return nullptr;
    else
        return dynamic_cast<T*>(object);
}

template<class T> struct ElementOf {
    using Type = void;
};
template<class T> struct ElementOf<Array<T>> {
    using Type = T;
};
template<class T, class A> struct ElementOf<std::vector<T, A>> {
    using Type = T;
};
template<class T, class H, class E> struct ElementOf<HashSet<T, H, E>> {
    using Type = T;
};

// The kinds of class templates such as lists and delegates. To get the kind of any type, use TypeKindOf.
template<class T> inline constexpr TypeKind cKind = TypeKind::Plain;
template<class T> inline constexpr TypeKind cKind<Array<T>> = TypeKind::Array;
template<class T, class A> inline constexpr TypeKind cKind<std::vector<T, A>> = TypeKind::Collection;
template<class T, class H, class E> inline constexpr TypeKind cKind<HashSet<T, H, E>> = TypeKind::Collection;
template<class K, class V, class H, class E>
inline constexpr TypeKind cKind<Dictionary<K, V, H, E>> = TypeKind::Collection;
template<class S> inline constexpr TypeKind cKind<Delegate<S>> = TypeKind::Delegate;
template<size_t N> inline constexpr TypeKind cKind<Param<N>> = TypeKind::GenericParameter;

template<class T> constexpr TypeKind TypeKindOf() {
    if constexpr (cKind<T> != TypeKind::Plain)
        return cKind<T>;
    else if constexpr (std::is_enum_v<T>)
        return TypeKind::Enumeration;
    else if constexpr (std::derived_from<T, Object>)
        return TypeKind::Class;
    else if constexpr (std::is_polymorphic_v<T>)
        return TypeKind::Interface;
    else if constexpr (std::is_class_v<T> && HasOwnDescription<T>)
        return TypeKind::Record;
    else
        return TypeKind::Plain;
}

template<class T> constexpr TypeSeed MakeSeed();

template<class T> struct TypeSlot {
    static constexpr TypeSeed cSeed = MakeSeed<T>();
    static constinit inline const Type sType{cSeed};
};

template<class T> constexpr TypeSeed MakeSeed() {
    TypeSeed seed{.signature = Signature<T>(), .kind = TypeKindOf<T>()};
    if constexpr (std::is_void_v<T>)
        return seed;
    else {
        static_assert(sizeof(T) > 0, "TypeOf needs the whole class: include its header");
        if constexpr (std::is_class_v<T>) seed.isAbstract = std::is_abstract_v<T>;
        if constexpr (std::derived_from<T, Object> || TypeKindOf<T>() == TypeKind::Interface)
            seed.fromObject = &FromObject<T>;
        else
            seed.storage = &StorageOf<T>::cStorage;
        if constexpr (HasOwnDescription<T> || HasFreeDescription<T>) seed.describe = &RunDescription<T>;
        if constexpr (std::is_enum_v<T>) seed.underlying = &TypeOf<std::underlying_type_t<T>>();
        if constexpr (!std::is_void_v<typename ElementOf<T>::Type>) {
            seed.element = &TypeOf<typename ElementOf<T>::Type>();
            seed.elementHold = cHold<typename ElementOf<T>::Type>;
        }
        if constexpr (!std::is_void_v<typename GenericForm<T>::Definition>) {
            seed.definition = &TypeOf<typename GenericForm<T>::Definition>();
            using Arguments = GenericForm<T>::Arguments;
            // Passes the address and size of each array, because converting an array to a span would instantiate a
            // template for each length.
            seed.arguments = {Arguments::cTypes.data(), Arguments::cTypes.size()};
            seed.argumentHolds = {Arguments::cHolds.data(), Arguments::cHolds.size()};
        }
        return seed;
    }
}

} // namespace Detail

template<class T> constexpr const Type& TypeOf() noexcept {
    return Detail::TypeSlot<typename Detail::Bare<std::remove_cvref_t<T>>::Type>::sType;
}

} // namespace Qz
