#pragma once
// The part of a function's description that depends only on its C++ type. All functions of the same type share it as a
// constant, so each additional method takes hardly any time to compile.
//
//     Method greet = Detail::MakeMethod(&Player::Greet);              // a member function,
//     Method now = Detail::MakeMethod(&SystemClock::Now);             // a free function,
//     Method twice = Detail::MakeMethod([](int n) { return 2 * n; }); // or a lambda
//
// To describe a type, use Describe.h instead.
#include "runtime/types/Members.h"

namespace Qz::Detail {

struct ParameterForm {
    const Storage* storage;
    bool isByReference;
};

struct MethodForm {
    std::span<const ParameterForm> parameters;
    const Storage* result = nullptr;
    bool isStatic = false;
    decltype(Method::call) call = nullptr;
    decltype(Method::getAddress) getAddress = nullptr;
    decltype(Method::compute) compute = nullptr;
    const Method* (*invoke)() = nullptr; // for a function that returns a delegate: the method that calls the delegate
};

Method MakeMethod(const MethodForm& form, const void* function, size_t size);

// An argument of a call to a described function. If it is passed by reference, it is written back after the call.
template<class A> struct Argument {
    using Stored = std::remove_cvref_t<A>;
    static constexpr bool cByReference = std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>>;

    explicit Argument(Value& given) : held(given.As<Stored>()) {}
    A Pass() { return static_cast<A>(held); }
    void WriteBack(Value& given) {
        if constexpr (cByReference) given = Value(std::move(held));
    }
    std::conditional_t<cByReference || !std::is_reference_v<AsResult<Stored>>, Stored, AsResult<Stored>> held;
};

// Calls `function` on `self` (null for a free function) with arguments that live until it returns.
template<class R, class F, class C, class... Held> Value CallWith(Value* given, F function, C* self, Held&&... held) {
    auto call = [&]() -> R {
        if constexpr (std::is_member_function_pointer_v<F>)
            return (self->*function)(held.Pass()...);
        else
            return function(held.Pass()...);
    };
    if constexpr (std::is_void_v<R>) {
        call();
        (held.WriteBack(*given++), ...);
        return {};
    } else {
        Value result(call());
        (held.WriteBack(*given++), ...);
        return result;
    }
}

template<class F> F Unpack(const Method::Function& function) {
    F f;
    std::memcpy(&f, function.pointer.data(), sizeof f);
    return f;
}

template<class... A>
inline constexpr std::array<ParameterForm, sizeof...(A)> cParameters{
    ParameterForm{&StorageOf<std::remove_cvref_t<A>>::cStorage, Argument<A>::cByReference}...};

template<class D> const Method* InvokeOf(); // returns the method that calls a delegate of type D

// C is void for a free function.
template<class F, class C, class R, class... A> constexpr MethodForm MakeForm() {
    MethodForm form{.parameters = {cParameters<A...>.data(), sizeof...(A)}, .isStatic = std::is_void_v<C>};
    if constexpr (!std::is_void_v<R>) form.result = &StorageOf<std::remove_cvref_t<R>>::cStorage;
    if constexpr (cKind<std::remove_cvref_t<R>> == TypeKind::Delegate) form.invoke = &InvokeOf<std::remove_cvref_t<R>>;
    form.call = [](const Method::Function& described, void* instance, Value* arguments) {
        return [&]<size_t... N>(std::index_sequence<N...>) {
            return CallWith<R>(arguments, Unpack<F>(described), static_cast<C*>(instance),
                               Argument<A>(arguments[N])...);
        }(std::index_sequence_for<A...>());
    };
    if constexpr (!std::is_void_v<C> && sizeof...(A) == 0) {
        if constexpr (std::is_lvalue_reference_v<R>)
            form.getAddress = [](const Method::Function& described, void* instance) -> const void* {
                return std::addressof((static_cast<C*>(instance)->*Unpack<F>(described))());
            };
        else if constexpr (std::is_trivially_copyable_v<R> && cHold<R> == Hold::InPlace)
            form.compute = [](const Method::Function& described, void* instance, void* result) {
                const R computed = (static_cast<C*>(instance)->*Unpack<F>(described))();
                std::memcpy(result, &computed, sizeof computed);
            };
    }
    return form;
}

template<class F> struct FormOf;
template<class C, class R, class... A> struct FormOf<R (C::*)(A...)> {
    static constexpr MethodForm cForm = MakeForm<R (C::*)(A...), C, R, A...>();
};
template<class C, class R, class... A> struct FormOf<R (C::*)(A...) const> {
    static constexpr MethodForm cForm = MakeForm<R (C::*)(A...) const, C, R, A...>();
};
template<class C, class R, class... A> struct FormOf<R (C::*)(A...) noexcept> : FormOf<R (C::*)(A...)> {};
template<class C, class R, class... A> struct FormOf<R (C::*)(A...) const noexcept> : FormOf<R (C::*)(A...) const> {};
template<class R, class... A> struct FormOf<R (*)(A...)> {
    static constexpr MethodForm cForm = MakeForm<R (*)(A...), void, R, A...>();
};
template<class R, class... A> struct FormOf<R (*)(A...) noexcept> : FormOf<R (*)(A...)> {};

// The code that calls a member function is the same for all classes derived from Object. Their functions are therefore
// treated as member functions of Object, so that there is one form per signature instead of one per class.
template<class F> struct OfObject {
    using Type = F;
};
template<std::derived_from<Object> C, class R, class... A> struct OfObject<R (C::*)(A...)> {
    using Type = R (Object::*)(A...);
};
template<std::derived_from<Object> C, class R, class... A> struct OfObject<R (C::*)(A...) const> {
    using Type = R (Object::*)(A...) const;
};
template<std::derived_from<Object> C, class R, class... A> struct OfObject<R (C::*)(A...) noexcept> {
    using Type = R (Object::*)(A...) noexcept;
};
template<std::derived_from<Object> C, class R, class... A> struct OfObject<R (C::*)(A...) const noexcept> {
    using Type = R (Object::*)(A...) const noexcept;
};

template<class F> Method MakeMethod(F function) {
    if constexpr (std::is_class_v<F>) { // a lambda without captures
        return MakeMethod(+function);
    } else {
        const auto shared = static_cast<typename OfObject<F>::Type>(function);
        static_assert(sizeof shared <= sizeof(Method::Function::pointer));
        return MakeMethod(FormOf<typename OfObject<F>::Type>::cForm, &shared, sizeof shared);
    }
}

Method MakeInvoke(Method invoke, const Type& delegate);

template<class D> const Method* InvokeOf() {
    static const Method sInvoke = MakeInvoke(MakeMethod(&D::operator()), TypeOf<D>());
    return &sInvoke;
}

} // namespace Qz::Detail
