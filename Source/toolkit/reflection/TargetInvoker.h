#pragma once
// Type erasure for callbacks, so that one list can hold callbacks for listeners of many classes. Each entry consists of
// a listener, its callback, and a pointer to the TargetInvoker function for the types of both.
//
//     using Invoke = void(const Ref<Object>& target, const Value& callback, std::string action, Value param);
//     struct Listener { Ref<Object> target; Value callback; Invoke* invoke; };
//
//     Delegate<void(Ref<Hud>, std::string, Value)> callback = …;
//     Listener listener{hud, callback, &TargetInvoker<Hud, std::string, Value>::Singleton};
//     listener.invoke(listener.target, listener.callback, "open", {});
//
// If the callback takes other arguments, or the listener isn't a Hud, the function throws InvalidCastException without
// calling the callback. If the listener is null, the callback receives a null Ref.
#include "runtime/types/Delegate.h"
#include "runtime/types/Value.h"

namespace Qz::Core {

template<class R, class T, class... P> struct TargetReturnInvoker {
    static R Singleton(const Ref<Object>& target, const Value& callback, P... params) {
        const auto call = callback.As<Delegate<R(Ref<T>, P...)>>();
        return call(target.Cast<T>(), std::move(params)...);
    }
};

template<class T, class... P> struct TargetInvoker : TargetReturnInvoker<void, T, P...> {
    // For callbacks whose parameters have the more specific types `Special` instead of `P`.
    template<class... Special> struct Rebind {
        static void Singleton(const Ref<Object>& target, const Value& callback, P... params) {
            TargetInvoker<T, Special...>::Singleton(target, callback,
                                                    Value(std::move(params)).template As<Special>()...);
        }
    };
};

} // namespace Qz::Core
