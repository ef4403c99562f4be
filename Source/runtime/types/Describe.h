#pragma once
// How a type describes itself, once, in its .cpp file (generic ones in their header).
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
// A plain record takes one line in its .cpp file, an enumeration another, with `static void Describe(…)` in the record
// and `void Describe(DescriptionOf<Color>&)` beside the enumeration:
//
//     QZ_RECORD(Point, x, y)
//     QZ_ENUMERATION(Color, Red, Green, Blue)
//
// Names come from C++: Qz::Game::Player is "Qz.Game.Player", a class template gets its number of parameters, and the
// ending `Of` of a generic class with a plain namesake falls away: IEventOf<T> is "IEvent`1". Type.Name(…) says it
// otherwise.
#include "runtime/types/Members.h"

namespace Qz {

// What a description collects; kept by its Type for ever.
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
    std::vector<Property> properties;
    std::vector<Method> methods;
    std::vector<Constructor> constructors;
    std::vector<Conversion> conversions;
    std::vector<Value> markup;
};

namespace Detail {

// One argument on its way into a described function. A by-reference one is written back after the call.
template<class A> struct Argument {
    using Stored = std::remove_cvref_t<A>;
    static constexpr bool cByReference = std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>>;

    explicit Argument(Value& given) : held(given.As<Stored>()) {}
    A Pass() { return static_cast<A>(held); }
    void GiveBack(Value& given) {
        if constexpr (cByReference) given = Value(std::move(held));
    }
    std::conditional_t<cByReference || !std::is_reference_v<Taken<Stored>>, Stored, Taken<Stored>> held;
};

template<class R, class Call, class... A, size_t... N>
Value PassArguments(Value* given, std::index_sequence<N...>, Call call) {
    std::tuple<Argument<A>...> arguments{Argument<A>(given[N])...};
    auto giveBack = [&] { (std::get<N>(arguments).GiveBack(given[N]), ...); };
    if constexpr (std::is_void_v<R>) {
        call(std::get<N>(arguments).Pass()...);
        giveBack();
        return {};
    } else {
        Value result(call(std::get<N>(arguments).Pass()...));
        giveBack();
        return result;
    }
}

template<class F> F Unpack(const Method::Function& function) {
    F f;
    std::memcpy(&f, function.data(), sizeof f);
    return f;
}

template<class A> Parameter MakeParameter() {
    return {.storage = &StorageOf<std::remove_cvref_t<A>>::cStorage, .isByReference = Argument<A>::cByReference};
}

template<class D> const Method* InvokeOf(); // what calls such a delegate; none if D is no delegate

template<class F, class R, class... A> void FillMethod(Method& method, F function) {
    static_assert(sizeof function <= sizeof(Method::Function));
    std::memcpy(method.function.data(), &function, sizeof function);
    method.parameters = {MakeParameter<A>()...};
    if constexpr (!std::is_void_v<R>) method.result = &StorageOf<std::remove_cvref_t<R>>::cStorage;
    method.invoke = InvokeOf<std::remove_cvref_t<R>>();
}

template<class F, class C, class R, class... A> Method MemberFunction(F function) {
    Method method;
    FillMethod<F, R, A...>(method, function);
    method.call = [](const Method::Function& bytes, void* instance, Value* arguments) {
        auto call = [f = Unpack<F>(bytes), self = static_cast<C*>(instance)](auto&&... a) -> R {
            return (self->*f)(std::forward<decltype(a)>(a)...);
        };
        return PassArguments<R, decltype(call), A...>(arguments, std::index_sequence_for<A...>(), call);
    };
    if constexpr (std::is_lvalue_reference_v<R> && sizeof...(A) == 0)
        method.look = [](const Method::Function& bytes, void* instance) -> const void* {
            return std::addressof((static_cast<C*>(instance)->*Unpack<F>(bytes))());
        };
    return method;
}

template<class R, class C, class... A> Method MakeMethod(R (C::*f)(A...)) {
    return MemberFunction<decltype(f), C, R, A...>(f);
}
template<class R, class C, class... A> Method MakeMethod(R (C::*f)(A...) const) {
    return MemberFunction<decltype(f), C, R, A...>(f);
}
template<class R, class C, class... A> Method MakeMethod(R (C::*f)(A...) noexcept) {
    return MemberFunction<decltype(f), C, R, A...>(f);
}
template<class R, class C, class... A> Method MakeMethod(R (C::*f)(A...) const noexcept) {
    return MemberFunction<decltype(f), C, R, A...>(f);
}
template<class R, class... A> Method MakeMethod(R (*function)(A...)) {
    using F = R (*)(A...);
    Method method;
    FillMethod<F, R, A...>(method, function);
    method.isStatic = true;
    method.call = [](const Method::Function& bytes, void*, Value* arguments) {
        F f = Unpack<F>(bytes);
        return PassArguments<R, F, A...>(arguments, std::index_sequence_for<A...>(), f);
    };
    return method;
}
// A lambda without captures.
template<class L>
    requires std::is_class_v<L>
Method MakeMethod(L lambda) {
    return MakeMethod(+lambda);
}

template<class R, class... A> void Retype(Method& method, R (*)(A...)) {
    const Storage* types[] = {&StorageOf<A>::cStorage...};
    if (method.parameters.size() != sizeof...(A))
        throw ArgumentException(method.name + " doesn't have " + std::to_string(sizeof...(A)) + " parameters.");
    for (size_t i = 0; i < sizeof...(A); ++i) method.parameters[i].storage = types[i];
    if constexpr (!std::is_void_v<R>) method.result = &StorageOf<R>::cStorage;
}

template<class D> const Method* InvokeOf() {
    if constexpr (cKind<D> != TypeKind::Delegate) {
        return nullptr;
    } else {
        static const Method sInvoke = [] {
            Method invoke = MakeMethod(&D::operator());
            invoke.name = "Invoke";
            invoke.declaringType = &TypeOf<D>();
            return invoke;
        }();
        return &sInvoke;
    }
}

uint32_t OffsetOf(const void* memberPointer) noexcept;

void Name(Method& method, const Type& declaringType, std::string name, std::vector<std::string> parameters);

template<class T, class... Args> auto Make(Args... args) {
    if constexpr (std::derived_from<T, Object>)
        return New<T>(std::move(args)...);
    else
        return T(std::move(args)...);
}

} // namespace Detail

template<class Signature> Method& Method::Generic() {
    Detail::Retype(*this, static_cast<Signature*>(nullptr));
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
    Qz::Field& field = _info.fields.emplace_back();
    field.name = std::move(name);
    field.declaringType = _info.self;
    field.storage = &StorageOf<F>::cStorage;
    field.offset = Detail::OffsetOf(&member);
    field.invoke = Detail::InvokeOf<F>();
    return field;
}
template<class Function>
Method& TypeDescription::Method(std::string name, Function function, std::vector<std::string> parameters) {
    Qz::Method& method = _info.methods.emplace_back(Detail::MakeMethod(function));
    Detail::Name(method, *_info.self, std::move(name), std::move(parameters));
    return method;
}
template<class Getter> Property& TypeDescription::Property(std::string name, Getter getter) {
    Qz::Property& property = _info.properties.emplace_back();
    property.name = name;
    property.declaringType = _info.self;
    property.getter = Detail::MakeMethod(getter);
    Detail::Name(property.getter, *_info.self, "get_" + name, {});
    return property;
}
template<class Getter, class Setter>
Property& TypeDescription::Property(std::string name, Getter getter, Setter setter) {
    Qz::Property& property = Property(name, getter);
    property.setter = Detail::MakeMethod(setter);
    Detail::Name(*property.setter, *_info.self, "set_" + name, {});
    return property;
}
template<class F> Constructor& TypeDescription::Factory(F factory, std::vector<std::string> parameters) {
    Qz::Constructor& constructor = _info.constructors.emplace_back(Qz::Constructor{Detail::MakeMethod(factory)});
    Detail::Name(constructor, *_info.self, ".ctor", std::move(parameters));
    return constructor;
}
template<class T>
template<class... Args>
Constructor& DescriptionOf<T>::Constructor(std::vector<std::string> parameters) {
    return this->Factory(&Detail::Make<T, Args...>, std::move(parameters));
}
template<class Function> Conversion& TypeDescription::Implicit(Function function) {
    Qz::Conversion& conversion = _info.conversions.emplace_back(Qz::Conversion{Detail::MakeMethod(function), true});
    Detail::Name(conversion, *_info.self, "op_Implicit", {});
    return conversion;
}
template<class Function> Conversion& TypeDescription::Explicit(Function function) {
    Qz::Conversion& conversion = _info.conversions.emplace_back(Qz::Conversion{Detail::MakeMethod(function), false});
    Detail::Name(conversion, *_info.self, "op_Explicit", {});
    return conversion;
}
template<class E> TypeDescription& TypeDescription::Enumerator(std::string name, E value) {
    _info.enumerators.push_back({{std::move(name), _info.self}, static_cast<int64_t>(value)});
    return *this;
}

} // namespace Qz

// Up to 24 names; each is handed to DO(name).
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

#define QZ_ENUMERATOR(NAME) type.Enumerator(#NAME, Self::NAME);
#define QZ_ENUMERATION(TYPE, ...)                                                                                      \
    void Describe(::Qz::DescriptionOf<TYPE>& type) {                                                                   \
        using Self = TYPE;                                                                                             \
        QZ_EACH(QZ_ENUMERATOR, __VA_ARGS__)                                                                            \
    }
