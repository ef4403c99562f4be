#pragma once
// Describes types for use at run time. Each type describes itself once, in its .cpp file. Class templates do so in
// their header.
//
//     // Player.h
//     class Player : public Object, public INamed {
//     public:
//         static void Describe(DescriptionOf<Player>& type);
//
//     // Player.cpp
//     void Player::Describe(DescriptionOf<Player>& type) {
//         type.Base<Object>().Implements<INamed>();
//         type.Constructor<std::string>({"name"});
//         type.Field("_coins", &Player::_coins).Mark(SerializedField{});
//         type.Property("Name", &Player::Name, &Player::SetName);
//         type.Method("Greet", &Player::Greet, {"whom", "times"}).Defaults({1});
//     }
//
// Plain records and enumerations need only one line in their .cpp file. In the header, a record declares `static void
// Describe(…)`. For an enumeration, declare `void Describe(DescriptionOf<Color>&)` next to it:
//
//     QZ_RECORD(Point, x, y)
//     QZ_ENUMERATION(Color, Red, Green, Blue)
//
// Names are derived from the C++ names: Qz::Game::Player is "Qz.Game.Player". The name of a class template includes its
// number of parameters, but not the suffix `Of` that distinguishes it from a plain class: IEventOf<T> is "IEvent`1". To
// give a type another name, use type.Name(…).
#include "runtime/types/MethodForm.h"

namespace Qz {

// The complete description of a type. It is never destroyed.
struct TypeInfo {
    std::string name;
    std::string nameSpace;
    std::string fullName;
    const Type* self = nullptr;
    const Type* declaringType = nullptr;
    const Type* base = nullptr;
    std::vector<const Type*> interfaces;
    bool isFlags = false;
    std::vector<Enumerator> enumerators;
    std::vector<Field> fields;
    std::vector<InjectedField> injectedFields;
    std::vector<Property> properties;
    std::vector<Method> methods;
    std::vector<Constructor> constructors;
    std::vector<Conversion> conversions;
    std::vector<Value> markup;
};

namespace Detail {

template<class R, class... A> void SetSignature(Method& method, R (*)(A...)) {
    const Storage* types[] = {&StorageOf<A>::cStorage...};
    if (method.parameters.size() != sizeof...(A))
        throw ArgumentException(method.name + " doesn't have " + std::to_string(sizeof...(A)) + " parameters.");
    for (size_t i = 0; i < sizeof...(A); ++i) method.parameters[i].storage = types[i];
    if constexpr (!std::is_void_v<R>) method.result = &StorageOf<R>::cStorage;
}

uint32_t OffsetOf(const void* memberPointer) noexcept;

template<class T, class... Args> auto Make(Args... args) {
    if constexpr (std::derived_from<T, Object>)
        return NewObject<T>(std::move(args)...);
    else
        return T(std::move(args)...);
}

} // namespace Detail

template<class Signature> Method& Method::Generic() {
    Detail::SetSignature(*this, static_cast<Signature*>(nullptr));
    return *this;
}

template<class B> TypeDescription& TypeDescription::Base() {
    _info.base = &TypeOf<B>();
    return *this;
}
template<class I> TypeDescription& TypeDescription::Implements() {
    _info.interfaces.push_back(&TypeOf<I>());
    return *this;
}
template<class Outer> TypeDescription& TypeDescription::Inside() {
    _info.declaringType = &TypeOf<Outer>();
    return *this;
}
template<class M> TypeDescription& TypeDescription::Mark(M markup) {
    _info.markup.emplace_back(std::move(markup));
    return *this;
}
template<class C, class F> Field& TypeDescription::Field(std::string name, F C::*member) {
    Qz::Field& field = Field(std::move(name), StorageOf<std::remove_cv_t<F>>::cStorage, Detail::OffsetOf(&member));
    if constexpr (Detail::cKind<F> == TypeKind::Delegate) field.invoke = Detail::InvokeOf<F>();
    return field;
}
template<class C, class F> void TypeDescription::AddInjected(F C::*member, bool isOptional) {
    AddInjected(StorageOf<std::remove_cv_t<F>>::cStorage, Detail::OffsetOf(&member), isOptional);
}
template<class... Members> TypeDescription& TypeDescription::Injects(Members... members) {
    (AddInjected(members, false), ...);
    return *this;
}
template<class... Members> TypeDescription& TypeDescription::InjectsIfThere(Members... members) {
    (AddInjected(members, true), ...);
    return *this;
}
template<class Function>
Method& TypeDescription::Method(std::string name, Function function, std::vector<std::string> parameters) {
    return AddMethod(Detail::MakeMethod(function), std::move(name), std::move(parameters));
}
template<class Getter> Property& TypeDescription::Property(std::string name, Getter getter) {
    return AddProperty(std::move(name), Detail::MakeMethod(getter));
}
template<class Getter, class Setter>
Property& TypeDescription::Property(std::string name, Getter getter, Setter setter) {
    return AddSetter(AddProperty(std::move(name), Detail::MakeMethod(getter)), Detail::MakeMethod(setter));
}
template<class F> Constructor& TypeDescription::Factory(F factory, std::vector<std::string> parameters) {
    return AddConstructor(Detail::MakeMethod(factory), std::move(parameters));
}
template<class T>
template<class... Args>
Constructor& DescriptionOf<T>::Constructor(std::vector<std::string> parameters) {
    return this->Factory(&Detail::Make<T, Args...>, std::move(parameters));
}
template<class Function> Conversion& TypeDescription::Implicit(Function function) {
    return AddConversion(Detail::MakeMethod(function), true);
}
template<class Function> Conversion& TypeDescription::Explicit(Function function) {
    return AddConversion(Detail::MakeMethod(function), false);
}
template<class E> TypeDescription& TypeDescription::Enumerator(std::string name, E value) {
    return AddEnumerator(std::move(name), static_cast<int64_t>(value));
}

// Describes the items of a tuple as fields named "Item1", "Item2" and so on. The eighth item is named "Rest" and
// contains another tuple.
template<class... T> void Describe(DescriptionOf<std::tuple<T...>>& type) {
    static_assert(sizeof...(T) <= 8, "Only tuples of up to 8 items are described");
    using Tuple = std::tuple<T...>;
    alignas(Tuple) std::byte scratch[sizeof(Tuple)];
    auto& tuple = *reinterpret_cast<Tuple*>(scratch); // never constructed: only the addresses of its items are used
    [&]<size_t... N>(std::index_sequence<N...>) {
        (type.Field(N == 7 ? "Rest" : "Item" + std::to_string(N + 1), StorageOf<T>::cStorage,
                    static_cast<size_t>(reinterpret_cast<std::byte*>(std::addressof(std::get<N>(tuple))) - scratch)),
         ...);
    }(std::index_sequence_for<T...>());
}

} // namespace Qz

// Expands to DO(name) for each of up to 24 names.
#define QZ_EACH(DO, ...) __VA_OPT__(QZ_EXPAND(QZ_EACH_STEP(DO, __VA_ARGS__)))
#define QZ_EACH_STEP(DO, NAME, ...) DO(NAME) __VA_OPT__(QZ_EACH_AGAIN QZ_PARENS(DO, __VA_ARGS__))
#define QZ_EACH_AGAIN() QZ_EACH_STEP
#define QZ_PARENS ()
#define QZ_EXPAND(...) QZ_EXPAND3(QZ_EXPAND3(QZ_EXPAND3(__VA_ARGS__)))
#define QZ_EXPAND3(...) QZ_EXPAND2(QZ_EXPAND2(QZ_EXPAND2(__VA_ARGS__)))
#define QZ_EXPAND2(...) QZ_EXPAND1(QZ_EXPAND1(QZ_EXPAND1(__VA_ARGS__)))
#define QZ_EXPAND1(...) __VA_ARGS__

#define QZ_RECORD_FIELD(NAME) type.Field(#NAME, &Self::NAME);
#define QZ_RECORD(TYPE, ...)                                                                                           \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        QZ_EACH(QZ_RECORD_FIELD, __VA_ARGS__)                                                                          \
    }

// Describes functions of the class `Self` by name: QZ_EACH(QZ_PROPERTY, Level, IsNameSet). In expressions, methods are
// called with parentheses, and properties are read without them. Overloaded functions must be described with
// type.Property or type.Method.
#define QZ_PROPERTY(NAME) type.Property(#NAME, &Self::NAME);
#define QZ_METHOD(NAME) type.Method(#NAME, &Self::NAME);

#define QZ_ENUMERATOR(NAME) type.Enumerator(#NAME, Self::NAME);
#define QZ_ENUMERATOR_CASE(NAME) case Self::NAME:
// Describes the enumerators of the enumeration `Self`. The switch is never executed: it makes the compiler report
// enumerators that aren't listed. Those are stored without a name, and lost when the enumeration changes again.
#define QZ_ENUMERATORS(...)                                                                                            \
    QZ_EACH(QZ_ENUMERATOR, __VA_ARGS__)                                                                                \
    (void)[](Self value) {                                                                                             \
        switch (value) { QZ_EACH(QZ_ENUMERATOR_CASE, __VA_ARGS__) break; }                                             \
    };
#define QZ_ENUMERATION(TYPE, ...)                                                                                      \
    void Describe(::Qz::DescriptionOf<TYPE>& type) {                                                                   \
        using Self = TYPE;                                                                                             \
        QZ_ENUMERATORS(__VA_ARGS__)                                                                                    \
    }
