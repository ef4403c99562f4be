#pragma once
// Lets one list hold callbacks for listeners of many classes. Each entry has a listener, its callback, and a pointer to
// the TargetInvoker function that knows the types of both.
//
//     using Invoke = void(const Ref<Object>& target, const Value& callback, std::string action, Value param);
//     struct Listener { Ref<Object> target; Value callback; Invoke* invoke; };
//
//     Delegate<void(Ref<Hud>, std::string, Value)> callback = …;
//     Listener listener{hud, callback, &TargetInvoker<Hud, std::string, Value>::Singleton};
//     listener.invoke(listener.target, listener.callback, "open", {});
//
// Throws InvalidCastException, before the callback is called, if the callback takes other arguments or the listener
// isn't a Hud. If there is no listener, the callback gets a null Ref.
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
    // For a callback that takes its parameters as these more specific types.
    template<class... Special> struct Rebind {
        static void Singleton(const Ref<Object>& target, const Value& callback, P... params) {
            TargetInvoker<T, Special...>::Singleton(target, callback,
                                                    Value(std::move(params)).template As<Special>()...);
        }
    };
};

} // namespace Qz::Core
