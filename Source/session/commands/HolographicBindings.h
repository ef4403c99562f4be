#pragma once
// Ties what the player sees to values of the simulation, in the presentation's time: a counter goes up when the coins
// land in it, and not when the command ran that brought them.
//
//     SetupHolographicBinding(*chips, resource, _hud->Coins, _removalToken);              // a model
//     SetupHolographicBinding<int32_t>(*chips, resource, {this, &Hud::OnChips}, _removalToken);
//     SetupHolographicBinding(quest->OnFinished(), quest, {this, &Hud::Celebrate}, _removalToken);
//
// Each change is published by the simulation's object, and arrives when that event is shown (EventPlaybackProcessor.h).
// Bindings keep neither side alive.
#include "core/events/Publish.h"
#include "core/utilities/IQzBindable.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

struct HolographicEvent {
    std::function<void()> Invoke;
    static void Describe(DescriptionOf<HolographicEvent>& type);
};

// Returns a callback that makes the publisher send an event, and calls `callback` when this event is shown.
template<class... T>
WeakAction<T...> InPresentationTime(const Ref<IEventPublisher>& publisher, const WeakAction<T...>& callback) {
    return {publisher, [callback](IEventPublisher& sender, T... values) {
                Publish(RefTo(&sender), HolographicEvent{[=] { callback.Invoke(values...); }});
            }};
}

template<class T>
void SetupHolographicBinding(IQzBindableOf<T>& bindable, const Ref<IEventPublisher>& simObject,
                             const std::type_identity_t<WeakAction<T>>& onChange,
                             const Ref<WeakToken>& removalToken = {}) {
    bindable.AddOnChangeCallback(InPresentationTime(simObject, onChange), removalToken);
}

// The adapter turns the value into what the model shows.
template<class T, class Adapter = std::identity>
void SetupHolographicBinding(IQzBindableOf<T>& bindable, const Ref<IEventPublisher>& simObject,
                             const Ref<ITypelessModelSetter>& targetModel, const Ref<WeakToken>& removalToken = {},
                             Adapter valueAdapter = {}) {
    const WeakAction<T> set(targetModel, [valueAdapter](ITypelessModelSetter& model, T value) {
        model.SetUntyped(Value(valueAdapter(std::move(value))));
    });
    SetupHolographicBinding<T>(bindable, simObject, set, removalToken);
}

template<class... T>
void SetupHolographicBinding(WeakEvent<T...>& weakEvent, const Ref<IEventPublisher>& simObject,
                             const std::type_identity_t<WeakAction<T...>>& onEvent,
                             const Ref<WeakToken>& removalToken = {}) {
    weakEvent.Add(InPresentationTime(simObject, onEvent), removalToken);
}

} // namespace Brackwen::Client
