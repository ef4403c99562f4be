#pragma once
// The event handlers of a simulation object. They run in the order of the objects' instance ids, so that a simulation
// that was just loaded answers an event in the same order as one that has been in memory all the time. Screens and
// other listeners with a plain Subscriber are called afterwards. An object with two handlers for the same events must
// subscribe them in the same order after a load as before it.
//
//     class QuestSlot : public SimObject {
//         void OnSimChanged(const Ref<Simulation>&, const Ref<Simulation>& newSim) override {
//             _subscriber.UnsubscribeAll();
//             if (newSim) _subscriber.SubscribeGlobal(newSim->EventDispatcher(), {this, &QuestSlot::OnLevelUp});
//         }
//         SimSubscriber _subscriber{*this};
//     };
#include "core/events/Subscriber.h"
#include "simulation/ISimInstance.h"

namespace Qz::DeferredSim {

class SimSubscriber final : public Core::Subscriber {
public:
    explicit SimSubscriber(const ISimInstance& owner) : _owner(owner) {}

private:
    int64_t DispatchOrder() const override; // throws InvalidOperationException if the owner is in no simulation

    const ISimInstance& _owner;
};

} // namespace Qz::DeferredSim
