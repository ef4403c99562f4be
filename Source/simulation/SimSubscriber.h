#pragma once
// Manages the event handlers of a simulation object. Handlers run in the order of their owners' instance ids, so that a
// newly loaded simulation handles an event in the same order as one that has stayed in memory. Handlers that use a
// plain Subscriber, such as those of screens, run afterwards. An object with several handlers for the same event must
// subscribe them in the same order before and after loading.
//
//     class QuestSlot : public SimObject {
//         void OnSimChanged(const Ref<Simulation>&, const Ref<Simulation>& newSim) override {
//             _subscriber.UnsubscribeAll();
//             if (newSim) Subscribe();
//         }
//         void OnSimLoaded() override {              // the server loads the simulation for each request
//             SimObject::OnSimLoaded();
//             Subscribe();
//         }
//         void Subscribe() { _subscriber.SubscribeGlobal(EventDispatcher(), {this, &QuestSlot::OnLevelUp}); }
//         SimSubscriber _subscriber{*this};
//     };
#include "core/events/Subscriber.h"
#include "simulation/ISimInstance.h"

namespace Qz::DeferredSim {

class SimSubscriber final : public Core::Subscriber {
public:
    explicit SimSubscriber(const ISimInstance& owner) : _owner(owner) {}

private:
    int64_t DispatchOrder() const override; // throws InvalidOperationException if the owner isn't in a simulation

    const ISimInstance& _owner;
};

} // namespace Qz::DeferredSim
