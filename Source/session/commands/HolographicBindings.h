#pragma once
// Binds models and callbacks to simulation values. They receive a change when its event is played back, not when the
// command is executed, so that a counter only increases once the coins have reached it.
//
//     SetupHolographicBinding(*chips, resource, _hud->Coins, _removalToken);              // a model
//     SetupHolographicBinding<int32_t>(*chips, resource, {this, &Hud::OnChips}, _removalToken);
//     SetupHolographicBinding(quest->OnFinished(), quest, {this, &Hud::Celebrate}, _removalToken);
//
// `simObject` publishes an event for each change (EventPlaybackProcessor.h). Bindings keep neither side alive.
#include "core/events/Publish.h"
#include "core/utilities/IQzBindable.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

struct HolographicEvent {
    std::function<void()> Invoke;
    static void Describe(DescriptionOf<HolographicEvent>& type);
};

// Returns a callback that publishes an event through `publisher`, and calls `callback` when the event is played back.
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

// `valueAdapter` converts the simulation's value for the model.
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
