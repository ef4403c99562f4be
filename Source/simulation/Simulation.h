#pragma once
// The base class of all simulations. A simulation has its own time, timers, random numbers and objects. It also
// computes the state hash that client and server compare to check that they agree.
//
//     class RoomSim : public Simulation {
//         RoomSim(…) : Simulation(SimID("room"), dispatcher, protoResolver, policy) {
//             SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(seed)));
//             _player = AddToSim(New<Player>());            // also adds its descendants
//         }
//     sim->UpdateTo(command.Time());                        // fires the timers that are due
//     sim->Process([&] { handler.Handle(command); });       // Random() works only in Process() and UpdateTo()
//     int32_t hash = sim->GetStateHash();
//
// The client keeps its simulation in memory. The server loads the stored state for every batch of commands, and applies
// the same commands to it. The result must therefore not depend on anything that isn't stored, such as the order of
// event handlers or of the elements in a container. For this reason, simulation objects subscribe to events through a
// SimSubscriber.
//
// A simulation may be used by only one thread at a time. Its time passes only when its owner advances it.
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
    SimInstanceID OldInstanceID; // the object's own InstanceID() is already null
    static void Describe(DescriptionOf<SimInstanceRemovedEvent>& type);
};
// Published when a timer's handler asks for the time to which the simulation is being advanced. The result may depend
// on that time, so the server must advance to exactly the same time.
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
    const Ref<IRandomNumberGenerator>& Random() const noexcept { return _random; } // null until SetRandom() is called
    void SetRandom(const Ref<IRandomNumberGenerator>& random);

    // Registers the object and its descendants, unless the object is already registered. Returns the object.
    template<class T> const Ref<T>& AddToSim(const Ref<T>& instance) {
        Register(instance);
        return instance;
    }
    void RemoveFromSim(const Ref<ISimInstance>& instance); // also removes the object's descendants
    void CleanUpDeadInstances();                           // frees the ids of destroyed objects
    std::vector<Ref<ISimInstance>> SimInstances() const;   // contains null for destroyed objects
    // Finds an object by its id. If there is no such object, or if it isn't a T, returns null and logs a warning.
    template<class T> Ref<T> GetSimInstance(const SimInstanceID& instanceID) const {
        const Ref<ISimInstance> found = FindInstance(instanceID, TypeOf<T>());
        Ref<T> instance = found.template As<T>();
        if (found && !instance) WarnOfWrongType(instanceID, found.AsObject()->GetType(), TypeOf<T>());
        return instance;
    }

    SimTime Now() const { return _simTimeData->Now(); }
    SimTime CommandTime() const { return _simTimePolicy->GetCurrentTime(*_simTimeData); }
    SimTime NextUpdateTime() const { return _simTimePolicy->DetermineNextUpdateTime(*this, *_simTimeData); }
    const Ref<ISimTimeData>& SimTimeData() const noexcept { return _simTimeData; }
    // Returns the due time of the next timer, if it is before `projectedTargetTime`.
    std::optional<SimTime> DetermineNextInterestingEvent(SimTime projectedTargetTime) const {
        return _dueTimers.NextBefore(projectedTargetTime);
    }
    // Advances the simulation. Returns false if a timer stalled it. In that case, the simulation's time is the timer's
    // due time.
    bool UpdateTo(SimTime targetTime);

    // `callbackHandler` must be an object of this simulation.
    SimTimerID ScheduleTimer(SimTime dueTime, const Ref<ISimTimerCallbackHandler>& callbackHandler) {
        return _dueTimers.Schedule(dueTime, callbackHandler);
    }
    bool RemoveTimer(const SimTimerID& timer) { return _dueTimers.Remove(timer); }
    void RemoveAllTimers() { _dueTimers.Clear(); }

    // Calls StartProcessing(), `work` and StopProcessing(). Publishes a ProcessingCompleteEvent at the end, even if
    // `work` throws.
    void Process(const std::function<void()>& work);
    void StartProcessing();
    void StopProcessing(bool publish);
    bool IsProcessing() const noexcept { return _isProcessing; }

    virtual int32_t GetStateHash() const;
    // Returns the same hash as GetStateHash(), and appends the values that it is computed from to `trace`.
    virtual int32_t GetStateHashDebug(std::string_view commandName, bool isClientSim, bool isStateBeforeHash,
                                      std::string& trace) const;

    void Publish(const Core::EventPayload& event);

    std::string ToString() const override { return GetType().FullName(); }

private:
    void OnPostDeserialize();
    std::vector<ScheduledSimTimer> DueTimers() const { return _dueTimers.InOrder(); }
    void SetDueTimers(std::vector<ScheduledSimTimer> timers) { _dueTimers.Load(std::move(timers)); }

    using RemovedEvents = std::vector<SimInstanceRemovedEvent>;
    void Register(const Ref<ISimInstance>& instance);
    bool TryRegister(const Ref<ISimInstance>& instance);
    void RegisterDescendents(ISimHierarchicalNode& node, std::vector<Ref<ISimInstance>>& added);
    void Unregister(const Ref<ISimInstance>& instance, RemovedEvents& removed);
    void UnregisterDescendents(ISimHierarchicalNode& node, RemovedEvents& removed);
    Ref<ISimInstance> FindInstance(const SimInstanceID& instanceID, const Type& wanted) const;
    static void WarnOfWrongType(const SimInstanceID& instanceID, const Type& found, const Type& wanted);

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
