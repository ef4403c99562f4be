#pragma once
// Simulation is the base of every simulation. It has the time, timers, random numbers, and the objects that belong to
// it, and it computes the hash by which client and server see whether they agree.
//
//     class RoomSim : public Simulation {
//         RoomSim(…) : Simulation(SimID("room"), dispatcher, protoResolver, policy) {
//             SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(seed)));
//             _player = AddToSim(New<Player>());            // with all below it
//         }
//     sim->UpdateTo(command.Time());                        // timers go off on the way
//     sim->Process([&] { handler.Handle(command); });       // random numbers can only be drawn in these two
//     int32_t hash = sim->GetStateHash();
//
// The client keeps its simulation in memory. The server loads the stored state for every batch of commands, and applies
// the same commands to it. So the outcome mustn't depend on anything that isn't stored, such as the order of event
// handlers or of the elements in a container. That is why simulation objects subscribe to events through
// SimSubscriber.h.
//
// One thread at a time may use a simulation. Nothing in it moves by itself: its owner advances it.
#include "core/containers/IdMap.h"
#include "core/events/DirectEventDispatcher.h"
#include "simulation/ISimInstance.h"
#include "simulation/SimTimers.h"
#include "simulation/random/GuardedRandom.h"
#include "simulation/time/ISimTimePolicy.h"

namespace Qz::DeferredSim {

class IProtoResolver;

struct SimInstanceAddedEvent {
    Ref<ISimInstance> SimInstance;
    static void Describe(DescriptionOf<SimInstanceAddedEvent>& type);
};
struct SimInstanceRemovedEvent {
    Ref<ISimInstance> SimInstance;
    SimInstanceID OldInstanceID; // the object itself has forgotten it
    static void Describe(DescriptionOf<SimInstanceRemovedEvent>& type);
};
// Published when a timer's handler asks to which time the simulation is being advanced. The result may depend on that,
// so the server must advance to exactly the same time.
struct SimRequiresSyncEvent {
    static void Describe(DescriptionOf<SimRequiresSyncEvent>& type);
};

class Simulation : public Object, public Core::IEventPublisher {
public:
    static constexpr std::string_view LogChannel = "Sim";
    struct ProcessingCompleteEvent {
        static void Describe(DescriptionOf<ProcessingCompleteEvent>& type);
    };

    Simulation(SimID id, Ref<Core::DirectEventDispatcher> eventDispatcher, Ref<IProtoResolver> protoResolver,
               Ref<ISimTimePolicy> simTimePolicy);
    static void Describe(DescriptionOf<Simulation>& type);

    const SimID& ID() const noexcept { return _id; }
    Ref<Core::DirectEventDispatcher> EventDispatcher() const override { return _eventDispatcher; }
    const Ref<IProtoResolver>& ProtoResolver() const noexcept { return _protoResolver; }
    const Ref<IRandomNumberGenerator>& Random() const noexcept { return _random; } // null until a source is set
    void SetRandom(const Ref<IRandomNumberGenerator>& random);

    // Registers the object and all objects below it, unless it is registered already. The result is the object.
    template<class T> const Ref<T>& AddToSim(const Ref<T>& instance) {
        Register(instance);
        return instance;
    }
    void RemoveFromSim(const Ref<ISimInstance>& instance); // with all objects below it
    void CleanUpDeadInstances();                           // frees the ids of objects that are gone
    std::vector<Ref<ISimInstance>> SimInstances() const;   // null for objects that are gone
    // Finds an object by its id. If there is none, or if it isn't a T, the result is null, and a warning is logged.
    template<class T> Ref<T> GetSimInstance(const SimInstanceID& instanceID) const {
        const Ref<ISimInstance> found = FindInstance(instanceID, TypeOf<T>());
        Ref<T> instance = found.template As<T>();
        if (found && !instance) WarnOfType(instanceID, found.AsObject()->GetType(), TypeOf<T>());
        return instance;
    }

    SimTime Now() const { return _simTimeData->Now(); }
    SimTime CommandTime() const { return _simTimePolicy->GetCurrentTime(*_simTimeData); }
    SimTime NextUpdateTime() const { return _simTimePolicy->DetermineNextUpdateTime(*this, *_simTimeData); }
    const Ref<ISimTimeData>& SimTimeData() const noexcept { return _simTimeData; }
    // The time of the next timer, if it is due before `projectedTargetTime`.
    std::optional<SimTime> DetermineNextInterestingEvent(SimTime projectedTargetTime) const {
        return _dueTimers.NextBefore(projectedTargetTime);
    }
    // Advances the simulation. Returns false if a timer stalled it; the simulation's time is then that timer's.
    bool UpdateTo(SimTime targetTime);

    // The handler must be one of this simulation's objects.
    SimTimerID ScheduleTimer(SimTime dueTime, const Ref<ISimTimerCallbackHandler>& callbackHandler) {
        return _dueTimers.Schedule(dueTime, callbackHandler);
    }
    bool RemoveTimer(const SimTimerID& timer) { return _dueTimers.Remove(timer); }
    void RemoveAllTimers() { _dueTimers.Clear(); }

    // Calls StartProcessing, `work` and StopProcessing. A ProcessingCompleteEvent is published at the end, even if
    // `work` throws.
    void Process(const std::function<void()>& work);
    void StartProcessing();
    void StopProcessing(bool publish);
    bool IsProcessing() const noexcept { return _isProcessing; }

    virtual int32_t GetStateHash() const;
    // Returns the same hash, and adds the numbers that it is made of to `trace`.
    virtual int32_t GetStateHashDebug(std::string_view commandName, bool isClientSim, bool isStateBeforeHash,
                                      std::string& trace) const;

    void Publish(const Core::EventPayload& event);

    std::string ToString() const override { return GetType().FullName(); }

private:
    void OnPostDeserialize();
    std::vector<ScheduledSimTimer> DueTimers() const { return _dueTimers.InOrder(); }
    void SetDueTimers(std::vector<ScheduledSimTimer> timers) { _dueTimers.Load(std::move(timers)); }

    using Removed = std::vector<SimInstanceRemovedEvent>;
    void Register(const Ref<ISimInstance>& instance);
    bool TryRegister(const Ref<ISimInstance>& instance);
    void RegisterBelow(ISimHierarchicalNode& node, std::vector<Ref<ISimInstance>>& added);
    void Unregister(const Ref<ISimInstance>& instance, Removed& removed);
    void UnregisterBelow(ISimHierarchicalNode& node, Removed& removed);
    Ref<ISimInstance> FindInstance(const SimInstanceID& instanceID, const Type& wanted) const;
    static void WarnOfType(const SimInstanceID& instanceID, const Type& found, const Type& wanted);

    struct ProcessingEnd;
    void AdvanceTo(SimTime targetTime);
    int32_t RandomHash() const;
    int32_t InstanceHash() const;

    const SimID _id;
    Ref<Core::DirectEventDispatcher> _eventDispatcher;
    Ref<IProtoResolver> _protoResolver;
    Ref<ISimTimePolicy> _simTimePolicy;
    bool _isProcessing = false;
    bool _wasJustLoaded = false;
    mutable std::optional<int32_t> _cachedInstanceHash; // valid until an object is registered or removed

    // Stored state.
    Core::Collections::IdMap<SimInstanceID, WeakRef<ISimInstance>> _simInstancesByID;
    SimTimers _dueTimers;
    Ref<IRandomNumberGenerator> _random;
    Ref<ISimTimeData> _simTimeData;

    const ISimTimeData* _boundTimeData; // differs from _simTimeData if OnPostDeserialize wasn't called after loading
};

} // namespace Qz::DeferredSim
