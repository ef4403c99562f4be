#pragma once
// A callback that keeps no object alive. Events, bindings and removal tokens hold these.
//
//     WeakAction<int> onScore{this, &Hud::OnScore};                     // does nothing once the Hud is gone
//     WeakAction<> undo{shop, item, [](Shop& shop, Item& item) { … }};  // up to three targets: all must live
//     WeakAction<int> log = [](int score) { … };                        // a function, or a lambda without captures
//     WeakFunc<std::string, int> name{this, &Hud::NameOf};              // returns an empty string once the Hud is gone
//     onScore.Invoke(5);
//
// A lambda with captures needs a target; make sure that it captures no Ref that leads back to the event. Without a
// target, nothing tells when it is no longer needed, so it has to be marked as unsafe: WeakAction<>::Unsafe([…] { … }).
// Copies are equal, but callbacks that were created separately aren't.
#include "runtime/objects/Ref.h"

#include <atomic>
#include <functional>
#include <tuple>

namespace Qz::Core {

// A callback of any signature.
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
    template<class F> struct Free final : Function {
        explicit Free(F f) : function(std::move(f)) {}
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

    // A target is `this`, a Ref or a WeakRef. The function takes the targets, then the arguments.
    template<class T, class F>
        requires cTakes<F, T>
    WeakFunc(const T& target, F function) {
        Bind(std::move(function), Weaken(target, "target"));
    }
    template<class T1, class T2, class F>
        requires cTakes<F, T1, T2>
    WeakFunc(const T1& target1, const T2& target2, F function) {
        Bind(std::move(function), Weaken(target1, "target1"), Weaken(target2, "target2"));
    }
    template<class T1, class T2, class T3, class F>
        requires cTakes<F, T1, T2, T3>
    WeakFunc(const T1& target1, const T2& target2, const T3& target3, F function) {
        Bind(std::move(function), Weaken(target1, "target1"), Weaken(target2, "target2"), Weaken(target3, "target3"));
    }

    // Makes a callback from a closure or a Delegate that is known to keep no object alive.
    template<class F> static WeakFunc Unsafe(F closure) { return WeakFunc(new Free<F>(std::move(closure))); }

    R Invoke(A... arguments) const { return Call(*this, std::forward<A>(arguments)...); }

    // Calls a handler that is known to have this signature. It may be destroyed by its own call.
    static R Call(const WeakHandler& handler, A... arguments) {
        if (!handler) RaiseNullReference();
        const WeakHandler during = handler;
        return static_cast<Function*>(during._body)->Run(std::forward<A>(arguments)...);
    }

private:
    explicit WeakFunc(Function* body) noexcept : WeakHandler(body) {}

    template<class F, class... T> void Bind(F function, WeakRef<T>... targets) {
        if constexpr (!std::is_class_v<F>)
            if (!function) throw ArgumentNullException(std::is_void_v<R> ? "action" : "func");
        _body = new Bound<F, T...>(std::move(function), std::move(targets)...);
    }
    template<class T> static WeakRef<T> Weaken(WeakRef<T> target, const char* name) {
        if (target.IsEmpty()) throw ArgumentNullException(name);
        return target;
    }
    template<class T> static WeakRef<T> Weaken(const Ref<T>& target, const char* name) {
        return Weaken(WeakRef<T>(target), name);
    }
    template<class T> static WeakRef<T> Weaken(T* target, const char* name) { return Weaken(WeakTo(target), name); }
};

template<class... A> using WeakAction = WeakFunc<void, A...>;

} // namespace Qz::Core
