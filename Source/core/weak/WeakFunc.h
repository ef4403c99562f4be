#pragma once
// A callback that doesn't keep its target alive. Events, bindings and removal tokens hold such callbacks.
//
//     WeakAction<int> onScore{this, &Hud::OnScore};                     // does nothing once the Hud is destroyed
//     WeakAction<> undo{shop, item, [](Shop& shop, Item& item) { … }};  // up to three targets; all must be alive
//     WeakAction<int> log = [](int score) { … };                        // a function, or a lambda without captures
//     WeakFunc<std::string, int> name{this, &Hud::NameOf};              // an empty string once the Hud is destroyed
//     onScore.Invoke(5);
//
// A lambda with captures needs a target. It mustn't capture a Ref that leads back to the event, because this would
// create a reference cycle. Without a target, a lambda with captures never expires, so it must be marked as unsafe:
// WeakAction<>::Unsafe([…] { … }). Copies of a callback are equal, but callbacks created separately aren't.
#include "runtime/objects/Ref.h"

#include <atomic>
#include <functional>
#include <tuple>

namespace Qz::Core {

// A callback with any signature.
class WeakHandler {
public:
    WeakHandler() noexcept = default; // an empty callback
    WeakHandler(const WeakHandler& other) noexcept : WeakHandler(other._body) {
        if (_body) _body->holders.fetch_add(1, std::memory_order_relaxed);
    }
    WeakHandler(WeakHandler&& other) noexcept : _body(std::exchange(other._body, nullptr)) {}
    WeakHandler& operator=(const WeakHandler& other) noexcept { return *this = WeakHandler(other); }
    WeakHandler& operator=(WeakHandler&& given) noexcept {
        WeakHandler other(std::move(given));
        std::swap(_body, other._body);
        return *this;
    }
    ~WeakHandler() {
        if (_body && _body->holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete _body;
    }

    explicit operator bool() const noexcept { return _body != nullptr; }
    bool IsAlive() const noexcept { return _body && _body->IsAlive(); }
    bool operator==(const WeakHandler&) const noexcept = default;

protected:
    template<class R, class... A> friend class WeakFunc;

    struct Body { // every Body is a Function of some WeakFunc
        virtual ~Body() = default;
        virtual bool IsAlive() const noexcept = 0;
        std::atomic<uint32_t> holders{1};
    };
    explicit WeakHandler(Body* body) noexcept : _body(body) {}

    Body* _body = nullptr;
};

template<class R, class... A> class WeakFunc : public WeakHandler {
    struct Function : Body {
        virtual R Run(A... arguments) = 0;
    };
    template<class F> struct Unbound final : Function {
        explicit Unbound(F f) : function(std::move(f)) {}
        bool IsAlive() const noexcept override {
            if constexpr (requires { function.IsAlive(); })
                return function.IsAlive(); // a Delegate
            else
                return true;
        }
        R Run(A... arguments) override { return std::invoke(function, std::forward<A>(arguments)...); }
        F function;
    };
    template<class F, class... T> struct Bound final : Function {
        Bound(F f, WeakRef<T>... t) : function(std::move(f)), targets(std::move(t)...) {}
        bool IsAlive() const noexcept override {
            return std::apply([](const auto&... target) { return (target.IsAlive() && ...); }, targets);
        }
        R Run(A... arguments) override {
            return std::apply(
                [&](const Ref<T>&... alive) -> R {
                    if (!(alive && ...)) return R();
                    return std::invoke(function, *alive..., std::forward<A>(arguments)...);
                },
                std::apply([](const auto&... target) { return std::tuple(target.Lock()...); }, targets));
        }
        F function;
        std::tuple<WeakRef<T>...> targets;
    };

    template<class T> static T& TargetOf(T*);
    template<class T> static T& TargetOf(const Ref<T>&);
    template<class T> static T& TargetOf(const WeakRef<T>&);
    template<class F, class... T>
    static constexpr bool cTakes =
        requires { requires std::is_invocable_r_v<R, F&, decltype(TargetOf(std::declval<const T&>()))..., A...>; };

public:
    WeakFunc() noexcept = default;

    template<class F>
        requires((std::is_empty_v<F> || std::is_pointer_v<F>) && std::is_invocable_r_v<R, F&, A...>)
    WeakFunc(F function) {
        if constexpr (std::is_pointer_v<F>)
            if (!function) throw InvalidOperationException("Delegate is not a safe closure.");
        *this = Unsafe(function);
    }

    // A target is `this`, a Ref or a WeakRef. The function takes the targets, followed by the arguments.
    template<class T, class F>
        requires cTakes<F, T>
    WeakFunc(const T& target, F function) {
        Bind(std::move(function), ToWeakRef(target, "target"));
    }
    template<class T1, class T2, class F>
        requires cTakes<F, T1, T2>
    WeakFunc(const T1& target1, const T2& target2, F function) {
        Bind(std::move(function), ToWeakRef(target1, "target1"), ToWeakRef(target2, "target2"));
    }
    template<class T1, class T2, class T3, class F>
        requires cTakes<F, T1, T2, T3>
    WeakFunc(const T1& target1, const T2& target2, const T3& target3, F function) {
        Bind(std::move(function), ToWeakRef(target1, "target1"), ToWeakRef(target2, "target2"),
             ToWeakRef(target3, "target3"));
    }

    // Creates a callback from a closure or a Delegate. The caller must make sure that it keeps no object alive.
    template<class F> static WeakFunc Unsafe(F closure) { return WeakFunc(new Unbound<F>(std::move(closure))); }

    R Invoke(A... arguments) const { return Call(*this, std::forward<A>(arguments)...); }

    // Calls a handler. It must have this signature, and may be destroyed during the call.
    static R Call(const WeakHandler& handler, A... arguments) {
        if (!handler) RaiseNullReference();
        const WeakHandler copy = handler;
        return static_cast<Function*>(copy._body)->Run(std::forward<A>(arguments)...);
    }

private:
    explicit WeakFunc(Function* body) noexcept : WeakHandler(body) {}

    template<class F, class... T> void Bind(F function, WeakRef<T>... targets) {
        if constexpr (!std::is_class_v<F>)
            if (!function) throw ArgumentNullException(std::is_void_v<R> ? "action" : "func");
        _body = new Bound<F, T...>(std::move(function), std::move(targets)...);
    }
    template<class T> static WeakRef<T> ToWeakRef(WeakRef<T> target, const char* name) {
        if (target.IsEmpty()) throw ArgumentNullException(name);
        return target;
    }
    template<class T> static WeakRef<T> ToWeakRef(const Ref<T>& target, const char* name) {
        return ToWeakRef(WeakRef<T>(target), name);
    }
    template<class T> static WeakRef<T> ToWeakRef(T* target, const char* name) {
        return ToWeakRef(WeakTo(target), name);
    }
};

template<class... A> using WeakAction = WeakFunc<void, A...>;

} // namespace Qz::Core
