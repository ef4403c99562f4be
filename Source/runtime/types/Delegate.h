#pragma once
// Delegate<R(A...)>: like std::function, but with equality, so that event handlers can be removed.
//
//     Delegate<void(int)> onScore = &Report;                     // a function, or a lambda
//     Delegate<void(int)> mine = WeakDelegate(this, &Hud::OnScore);    // doesn't keep its target alive
//     Delegate<void(int)> theirs = StrongDelegate(hud, &Hud::OnScore); // keeps its target alive
//     mine = WeakDelegate(this, [](Hud& self, int score) { … });       // the target comes first
//     if (mine) mine(5);
//
// Two delegates are equal if they call the same function on the same target. A delegate for a lambda with captures is
// equal only to its own copies. If the target of a weak delegate is gone, calls do nothing and return a zero value, and
// IsAlive() returns false. A delegate and all its copies may be destroyed while it is being called. Calling an empty
// delegate throws NullReferenceException.
#include "runtime/objects/Ref.h"
#include "runtime/types/Equality.h"

#include <array>
#include <cstring>

namespace Qz {

// The part of a delegate that doesn't depend on its signature: the function, and the object on which it is called.
class DelegateBody {
public:
    DelegateBody() = default;
    DelegateBody(const DelegateBody&) = delete;
    virtual ~DelegateBody() = default;

    bool IsAlive() const noexcept { return _target.IsEmpty() || _target.IsAlive(); }
    bool SameAs(const DelegateBody& other) const noexcept {
        return this == &other || (_function == other._function && _function != Function{} && _target == other._target);
    }
    int32_t GetHashCode() const noexcept;
    const WeakRef<Object>& Target() const noexcept { return _target; }

    void Retain() noexcept { _holders.fetch_add(1, std::memory_order_relaxed); }
    void Release() noexcept {
        if (_holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    }

protected:
    using Function = std::array<uintptr_t, 2>; // a pointer to a function or member function; zero for a closure
    template<class F> void SetFunction(F function) noexcept {
        static_assert(sizeof function <= sizeof _function);
        std::memcpy(_function.data(), &function, sizeof function);
    }
    WeakRef<Object> _target;

private:
    std::atomic<uint32_t> _holders{1};
    Function _function{};
};

template<class R, class... A> class Delegate<R(A...)> {
public:
    Delegate() noexcept = default;
    Delegate(std::nullptr_t) noexcept {}
    template<class F>
        requires(!std::same_as<std::remove_cvref_t<F>, Delegate> && std::is_invocable_r_v<R, std::decay_t<F>&, A...>)
    Delegate(F&& function) {
        using Own = std::decay_t<F>;
        if constexpr (std::is_pointer_v<Own>) {
            if (function) _body = new Plain<Own>(function);
        } else if constexpr (requires { static_cast<R (*)(A...)>(function); }) {
            _body = new Plain<R (*)(A...)>(function); // no captures: all copies are equal
        } else {
            _body = new Closure<Own>(std::forward<F>(function));
        }
    }
    Delegate(const Delegate& other) noexcept : _body(other._body) {
        if (_body) _body->Retain();
    }
    Delegate(Delegate&& other) noexcept : _body(std::exchange(other._body, nullptr)) {}
    Delegate& operator=(const Delegate& other) noexcept { return *this = Delegate(other); }
    Delegate& operator=(Delegate&& given) noexcept {
        Delegate other(std::move(given));
        std::swap(_body, other._body);
        return *this;
    }
    ~Delegate() {
        if (_body) _body->Release();
    }

    R operator()(A... arguments) const {
        if (!_body) [[unlikely]]
            RaiseNullReference();
        Delegate keptAlive(*this);
        return keptAlive._body->Call(std::forward<A>(arguments)...);
    }

    explicit operator bool() const noexcept { return _body != nullptr; }
    bool IsAlive() const noexcept { return _body && _body->IsAlive(); }
    // Returns the object on which the function is called. Returns an empty Ref for plain functions and lambdas, and if
    // the object is gone.
    Ref<Object> Target() const noexcept { return _body ? _body->Target().Lock() : Ref<Object>(); }

    bool operator==(const Delegate& other) const noexcept {
        return _body == other._body || (_body && other._body && _body->SameAs(*other._body));
    }
    int32_t GetHashCode() const noexcept { return _body ? _body->GetHashCode() : 0; }

    // `function` is a member function of C, or a function whose first parameter is C&. `Holder` is Ref<C> or
    // WeakRef<C>.
    template<class C, class Holder, class F> static Delegate Bound(Holder target, F function) {
        Delegate result;
        result._body = new OnTarget<C, Holder, F>(std::move(target), function);
        return result;
    }

private:
    struct Body : DelegateBody {
        virtual R Call(A... arguments) = 0;
    };
    template<class F> struct Plain final : Body {
        explicit Plain(F f) : function(f) { this->SetFunction(f); }
        R Call(A... arguments) override { return function(std::forward<A>(arguments)...); }
        F function;
    };
    template<class F> struct Closure final : Body {
        template<class G> explicit Closure(G&& f) : function(std::forward<G>(f)) {}
        R Call(A... arguments) override { return function(std::forward<A>(arguments)...); }
        F function;
    };
    template<class C, class Holder, class F> struct OnTarget final : Body {
        OnTarget(Holder t, F f) : target(std::move(t)), function(f) {
            this->SetFunction(f);
            this->_target = target;
        }
        R Call(A... arguments) override {
            if constexpr (std::same_as<Holder, WeakRef<C>>) {
                Ref<C> alive = target.Lock();
                if (!alive) return R();
                return std::invoke(function, *alive, std::forward<A>(arguments)...);
            } else {
                return std::invoke(function, *target, std::forward<A>(arguments)...);
            }
        }
        Holder target;
        F function;
    };

    Body* _body = nullptr;
};

namespace Detail {
// The delegate type for a function with a target. For both void (Hud::*)(int) and void (*)(Hud&, int), it is
// Delegate<void(int)>.
template<class F> struct OnTargetOf : OnTargetOf<decltype(+std::declval<F>())> {};
template<class C, class R, class... A> struct OnTargetOf<R (C::*)(A...)> {
    using Type = Delegate<R(A...)>;
};
template<class C, class R, class... A> struct OnTargetOf<R (C::*)(A...) const> {
    using Type = Delegate<R(A...)>;
};
template<class C, class R, class... A> struct OnTargetOf<R (C::*)(A...) noexcept> {
    using Type = Delegate<R(A...)>;
};
template<class C, class R, class... A> struct OnTargetOf<R (C::*)(A...) const noexcept> {
    using Type = Delegate<R(A...)>;
};
template<class C, class R, class... A> struct OnTargetOf<R (*)(C&, A...)> {
    using Type = Delegate<R(A...)>;
};

template<class F> auto AsPointer(F function) {
    if constexpr (std::is_class_v<F>)
        return +function;
    else
        return function;
}
} // namespace Detail

template<class C, class F> auto WeakDelegate(const WeakRef<C>& target, F function) {
    return Detail::OnTargetOf<F>::Type::template Bound<C>(target, Detail::AsPointer(function));
}
template<class C, class F> auto WeakDelegate(const Ref<C>& target, F function) {
    return WeakDelegate(WeakRef<C>(target), function);
}
template<class C, class F> auto WeakDelegate(C* target, F function) { return WeakDelegate(WeakTo(target), function); }
template<class C, class F> auto StrongDelegate(const Ref<C>& target, F function) {
    return Detail::OnTargetOf<F>::Type::template Bound<C>(target, Detail::AsPointer(function));
}

} // namespace Qz
