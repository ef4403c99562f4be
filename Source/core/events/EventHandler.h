#pragma once
// An EventHandler is a function that handles events of one type. Pass it to a Subscriber. The function's parameters
// determine the type of the events.
//
//     {this, &Hud::OnLevelUp}                                   // void OnLevelUp(const LevelUpEvent& event)
//     {this, [name](Hud& self, const LevelUpEvent& event) {…}}  // a lambda that takes the listener first
//     [](const LevelUpEvent& event) {…}                         // without a listener
//
// The function may take the sender before the payload, as a Ref<IEventPublisher> or as a Ref to the sender's class:
//
//     void OnLevelUp(const Ref<Player>& sender, const LevelUpEvent& event)
//
// Instead of the payload, the function may take the whole event with its children: const EventGroup<LevelUpEvent>&.
//
// A listener is only kept alive during the call. Once it is destroyed, its handlers aren't called. Don't capture a Ref
// to the owner of the Subscriber: it would create a reference cycle.
//
// Two handlers are equal if they call the same function on the same listener. A handler with a capturing lambda is only
// equal to its own copies.
#include "core/events/Event.h"

#include <array>
#include <memory>

namespace Qz::Core {

template<class T> struct EventGroup {
    Ref<Event> event;
    const T& EventData() const { return event->EventData<T>(); }
};

namespace Detail {

template<class... P> struct Parameters {};

template<class F> struct ParametersOf : ParametersOf<decltype(&F::operator())> {};
template<class R, class... P> struct ParametersOf<R (*)(P...)> {
    using Type = Parameters<P...>;
};
template<class C, class R, class... P> struct ParametersOf<R (C::*)(P...)> {
    using Type = Parameters<P...>;
};
template<class C, class R, class... P> struct ParametersOf<R (C::*)(P...) const> {
    using Type = Parameters<P...>;
};

// The parameters of a handler: an optional sender, and a payload.
template<class P> struct HandlerParameters;
template<class T> struct HandlerParameters<Parameters<T>> {
    using Sender = void;
    using Data = std::remove_cvref_t<T>;
};
template<class S, class T> struct HandlerParameters<Parameters<S, T>> {
    using Sender = typename std::remove_cvref_t<S>::Target;
    using Data = std::remove_cvref_t<T>;
};

template<class P> struct WithoutFirst;
template<class First, class... P> struct WithoutFirst<Parameters<First, P...>> {
    using Type = Parameters<P...>;
};
template<class L, class F> struct HandlerParametersOf : HandlerParameters<typename ParametersOf<F>::Type> {};
template<class L, class F>
    requires(!std::is_void_v<L> && !std::is_member_pointer_v<F>)
struct HandlerParametersOf<L, F> : HandlerParameters<typename WithoutFirst<typename ParametersOf<F>::Type>::Type> {};

template<class T> struct DataIn {
    using Payload = T;
    static const T& Of(const Ref<Event>& event) { return event->EventData<T>(); }
};
template<class T> struct DataIn<EventGroup<T>> {
    using Payload = T;
    static EventGroup<T> Of(const Ref<Event>& event) {
        event->EventData<T>(); // throws if the payload has another type
        return {event};
    }
};

// Replaces std::invoke, because std::invoke would take longer to compile than the rest of this file.
template<class F, class... A> void Run(F& function, A&&... arguments) { function(std::forward<A>(arguments)...); }
template<class C, class M, class L, class... A> void Run(M C::*function, L& listener, A&&... arguments) {
    (listener.*function)(std::forward<A>(arguments)...);
}

template<class Signature, class F, class... Listener>
void CallWith(const Ref<Event>& event, F& function, Listener&... listener) {
    using Data = DataIn<typename Signature::Data>;
    if constexpr (std::is_void_v<typename Signature::Sender>)
        Run(function, listener..., Data::Of(event));
    else if constexpr (std::is_same_v<typename Signature::Sender, IEventPublisher>)
        Run(function, listener..., event->Sender(), Data::Of(event));
    else
        Run(function, listener..., event->Sender().Cast<typename Signature::Sender>(), Data::Of(event));
}

} // namespace Detail

class EventHandler {
public:
    template<class F>
        requires(!std::same_as<F, EventHandler>)
    EventHandler(F function) {
        SetFunction<void>(std::move(function));
    }
    template<class L, class F> EventHandler(L* listener, F function) {
        if (!listener) throw ArgumentNullException("listener");
        Object* object = ObjectOf(listener);
        _listener = WeakRef<Object>(object, &object->Block());
        SetFunction<L>(std::move(function));
    }
    template<class L, class F>
    EventHandler(const Ref<L>& listener, F function) : EventHandler(listener.Get(), std::move(function)) {}

    const Type& EventType() const noexcept { return *_eventType; }
    const WeakRef<Object>& Listener() const noexcept { return _listener; }
    bool IsAlive() const noexcept { return _listener.IsEmpty() || _listener.IsAlive(); }

    void Invoke(const Ref<Event>& event) const {
        const Ref<Object> listener = _listener.Lock();
        if (listener || _listener.IsEmpty()) _call(*this, listener.Get(), event);
    }

    bool operator==(const EventHandler& other) const noexcept = default;

private:
    template<class L, class F> void SetFunction(F function) {
        _eventType = &TypeOf<typename Detail::DataIn<typename Detail::HandlerParametersOf<L, F>::Data>::Payload>();
        _call = &Call<L, F>;
        if constexpr (cIsPointer<F>) {
            if (!function) throw ArgumentNullException("handler");
            static_assert(sizeof function <= sizeof _code);
            std::memcpy(_code.data(), &function, sizeof function);
        } else if constexpr (!cIsEmpty<F>) {
            _closure = std::make_shared<F>(std::move(function));
        }
    }

    template<class L, class F> static void Call(const EventHandler& self, Object* listener, const Ref<Event>& event) {
        if constexpr (cIsPointer<F>) {
            F function;
            std::memcpy(&function, self._code.data(), sizeof function);
            CallOn<L>(function, listener, event);
        } else if constexpr (cIsEmpty<F>) {
            F function;
            CallOn<L>(function, listener, event);
        } else {
            CallOn<L>(*static_cast<F*>(self._closure.get()), listener, event);
        }
    }
    template<class L, class F> static void CallOn(F& function, Object* listener, const Ref<Event>& event) {
        using HandlerParameters = Detail::HandlerParametersOf<L, F>;
        if constexpr (std::is_void_v<L>)
            Detail::CallWith<HandlerParameters>(event, function);
        else if constexpr (std::derived_from<L, Object>)
            Detail::CallWith<HandlerParameters>(event, function, *static_cast<L*>(listener));
        else
            Detail::CallWith<HandlerParameters>(event, function, *dynamic_cast<L*>(listener));
    }

    template<class F> static constexpr bool cIsPointer = std::is_pointer_v<F> || std::is_member_pointer_v<F>;
    // A lambda without captures isn't stored, but recreated for each call.
    template<class F> static constexpr bool cIsEmpty = std::is_empty_v<F> && std::is_default_constructible_v<F>;

    const Type* _eventType;
    WeakRef<Object> _listener; // empty if the handler has no listener
    void (*_call)(const EventHandler& self, Object* listener, const Ref<Event>& event);
    std::array<uintptr_t, 2> _code{}; // holds a pointer to a function or member function
    std::shared_ptr<void> _closure;   // holds a lambda with captures
};

} // namespace Qz::Core
