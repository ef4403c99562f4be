#include "simulation/Simulation.h"

#include "content/IProtoResolver.h"
#include "core/algorithms/Sorting.h"
#include "core/events/Publish.h"
#include "core/hashing/FNVHasher.h"
#include "core/logging/QzLogger.h"
#include "runtime/time/SystemClock.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

using Core::QzLogger;

QZ_RECORD(SimInstanceAddedEvent, SimInstance)
QZ_RECORD(SimInstanceRemovedEvent, SimInstance, OldInstanceID)
QZ_RECORD(SimRequiresSyncEvent)
QZ_RECORD(Simulation::ProcessingCompleteEvent)

void Simulation::Describe(DescriptionOf<Simulation>& type) {
    using Serialization::SerializedField;
    type.Implements<Core::IEventPublisher>();
    type.Mark(Serialization::SerializedType().PostDeserializeRoot(&Simulation::OnPostDeserialize));
    type.Field("_simInstancesByID", &Simulation::_simInstancesByID).Mark(SerializedField());
    type.Property("_dueTimers", &Simulation::DueTimers, &Simulation::SetDueTimers)
        .Mark(Serialization::SerializedProperty());
    type.Field("_random", &Simulation::_random).Mark(SerializedField());
    type.Field("_simTimeData", &Simulation::_simTimeData).Mark(SerializedField());
    type.Property("ID", &Simulation::ID);
    type.Property("ProtoResolver", &Simulation::ProtoResolver);
    type.Property("Random", &Simulation::Random, &Simulation::SetRandom);
    type.Property("Now", &Simulation::Now);
    type.Property("CommandTime", &Simulation::CommandTime);
    type.Property("NextUpdateTime", &Simulation::NextUpdateTime);
    type.Property("IsProcessing", &Simulation::IsProcessing);
    type.Property("SimInstances", &Simulation::SimInstances);
    type.Method("GetStateHash", &Simulation::GetStateHash);
    type.Method("DetermineNextInterestingEvent", &Simulation::DetermineNextInterestingEvent, {"projectedTargetTime"});
}

Simulation::Simulation(SimID id, Ref<Core::DirectEventDispatcher> eventDispatcher, Ref<IProtoResolver> protoResolver,
                       Ref<ISimTimePolicy> simTimePolicy)
    : _id(std::move(id)), _eventDispatcher(std::move(eventDispatcher)), _protoResolver(std::move(protoResolver)),
      _simTimePolicy(std::move(simTimePolicy)), _simInstancesByID(SimInstanceID::IdEncoder(_id)),
      _simTimeData(_simTimePolicy->GenerateInitialTimeData()), _boundTimeData(_simTimeData.Get()) {}

void Simulation::OnPostDeserialize() {
    _simTimeData = _simTimePolicy->RebindTimeData(_simTimeData);
    _boundTimeData = _simTimeData.Get();
    _wasJustLoaded = true;
}

void Simulation::SetRandom(const Ref<IRandomNumberGenerator>& random) {
    _random = New<GuardedRandomOf<IRandomNumberGenerator>>(RefTo(this), random);
}

void Simulation::Publish(const Core::EventPayload& event) { Core::Publish(_eventDispatcher, RefTo(this), event); }

// Registers objects from the top down, and notifies them from the bottom up. Events are published after all objects
// have been registered.
void Simulation::Register(const Ref<ISimInstance>& instance) {
    if (!TryRegister(instance)) return;
    std::vector<Ref<ISimInstance>> added{instance};
    if (const auto node = instance.As<ISimHierarchicalNode>()) {
        RegisterDescendents(*node, added);
        node->NotifySelfAndDescendentsRegisteredToSim(RefTo(this));
    }
    for (const Ref<ISimInstance>& each : added) Publish(SimInstanceAddedEvent{each});
}

void Simulation::RegisterDescendents(ISimHierarchicalNode& node, std::vector<Ref<ISimInstance>>& added) {
    for (const Ref<ISimHierarchicalNode>& child : node.Children()) {
        const auto instance = child.As<ISimInstance>();
        if (instance && TryRegister(instance)) added.push_back(instance);
        RegisterDescendents(*child, added);
        child->NotifySelfAndDescendentsRegisteredToSim(RefTo(this));
    }
}

bool Simulation::TryRegister(const Ref<ISimInstance>& instance) {
    if (_simInstancesByID.Contains(instance)) return false;
    _cachedInstanceHash.reset();
    SimInstanceID id = _simInstancesByID.Add(instance);
    if (id.IsNull()) { // every 65536th id of the first index is null
        _simInstancesByID.Remove(id);
        id = _simInstancesByID.Add(instance);
    }
    instance->RegisterToSim(RefTo(this), id);
    return true;
}

void Simulation::RemoveFromSim(const Ref<ISimInstance>& instance) {
    RemovedEvents removed;
    Unregister(instance, removed);
    if (removed.empty()) return;
    if (const auto node = instance.As<ISimHierarchicalNode>()) UnregisterDescendents(*node, removed);
    for (const SimInstanceRemovedEvent& each : removed) Publish(each);
}

void Simulation::UnregisterDescendents(ISimHierarchicalNode& node, RemovedEvents& removed) {
    for (const Ref<ISimHierarchicalNode>& child : node.Children()) {
        if (const auto instance = child.As<ISimInstance>()) Unregister(instance, removed);
        UnregisterDescendents(*child, removed);
    }
}

void Simulation::Unregister(const Ref<ISimInstance>& instance, RemovedEvents& removed) {
    const std::optional<SimInstanceID> id = _simInstancesByID.RemoveValue(instance);
    if (!id) return;
    _cachedInstanceHash.reset();
    instance->RemoveFromSim();
    removed.push_back({instance, *id});
}

void Simulation::CleanUpDeadInstances() {
    std::vector<SimInstanceID> dead;
    for (const auto& [id, instance] : _simInstancesByID)
        if (!instance.IsAlive()) dead.push_back(id);
    for (const SimInstanceID& id : dead) _simInstancesByID.Remove(id);
    if (!dead.empty()) _cachedInstanceHash.reset();
}

std::vector<Ref<ISimInstance>> Simulation::SimInstances() const {
    std::vector<Ref<ISimInstance>> instances;
    instances.reserve(_simInstancesByID.Count());
    for (const auto& [id, instance] : _simInstancesByID) instances.push_back(instance.Lock());
    return instances;
}

Ref<ISimInstance> Simulation::FindInstance(const SimInstanceID& instanceID, const Type& wanted) const {
    const WeakRef<ISimInstance>* known = _simInstancesByID.TryGetById(instanceID);
    Ref<ISimInstance> instance = known ? known->Lock() : nullptr;
    if (!known)
        QzLogger::LogWarning(LogChannel, "{0} Failed to locate sim instance by ID: {1} (Requested type '{2}')",
                             SystemClock::Now(), instanceID, wanted.Name());
    else if (!instance)
        QzLogger::LogWarning(LogChannel, "{0} Failed to find dead sim instance ID {1} of expected type {2}",
                             SystemClock::Now(), instanceID, wanted.Name());
    return instance;
}

void Simulation::WarnOfWrongType(const SimInstanceID& instanceID, const Type& found, const Type& wanted) {
    QzLogger::LogWarning(LogChannel, "{0} Failed to cast sim instance ID {1} (Type: {2}) to type {3}",
                         SystemClock::Now(), instanceID, found.Name(), wanted.Name());
}

// Ends the processing that StartProcessing() began, even after an exception.
struct Simulation::ProcessingEnd {
    Simulation& sim;
    ~ProcessingEnd() { sim._isProcessing = false; }
};

bool Simulation::UpdateTo(SimTime targetTime) {
    if (targetTime <= Now()) return true;
    StartProcessing();
    const ProcessingEnd end{*this};
    AdvanceTo(targetTime);
    if (Now() == targetTime) return true;
    _simTimePolicy->OnStalled(*_simTimeData, targetTime);
    return false;
}

// Advances from timer to timer, so that each timer fires at its due time. Timers that were scheduled for the past fire
// before time advances.
void Simulation::AdvanceTo(SimTime targetTime) {
    if (targetTime.Kind() != Now().Kind())
        throw InvalidOperationException(Format("Expected targetTime SimTime.Kind to match to be simulation Now's kind. "
                                               "Expected '{0}', but got '{1}'",
                                               Now().Kind(), targetTime.Kind()));
    _dueTimers.FireDue(*this, Now(), targetTime);
    targetTime = _dueTimers.StallBefore(targetTime).value_or(targetTime);
    while (Now() < targetTime) {
        const SimTime newNow = _dueTimers.NextBefore(targetTime).value_or(targetTime);
        _simTimePolicy->AdvanceSimTime(*_simTimeData, newNow, targetTime);
        _dueTimers.FireDue(*this, Now(), targetTime);
    }
}

void Simulation::StartProcessing() {
    if (_isProcessing) throw InvalidOperationException(Format("Sim '{0}' is already processing", ToString()));
    if (_simTimeData.Get() != _boundTimeData)
        throw InvalidOperationException(
            Format("Sim '{0}' hasn't taken its own step after loading. If a postDeserializeRoot hook took the place of "
                   "it, use postDeserialize instead.",
                   ToString()));
    if (std::exchange(_wasJustLoaded, false))
        for (const Ref<ISimInstance>& instance : SimInstances())
            if (instance) instance->OnSimLoaded();
    _isProcessing = true;
}

void Simulation::StopProcessing(bool publish) {
    if (!_isProcessing) throw InvalidOperationException(Format("Sim '{0}' was not processing.", ToString()));
    const ProcessingEnd end{*this};
    if (publish) Publish(ProcessingCompleteEvent());
}

void Simulation::Process(const std::function<void()>& work) {
    StartProcessing();
    try {
        work();
    } catch (...) {
        try {
            StopProcessing(true);
        } catch (const std::exception& second) {
            QzLogger::LogError(LogChannel, "Sim '{0}' failed to finish after a failure: {1}", ToString(), second);
        }
        throw;
    }
    StopProcessing(true);
}

int32_t Simulation::RandomHash() const {
    const auto state = static_cast<uint64_t>(_random ? _random->PeekCurrent() : 0);
    return static_cast<int32_t>(state ^ state >> 32);
}

int32_t Simulation::InstanceHash() const {
    if (_cachedInstanceHash) return *_cachedInstanceHash;
    std::vector<uint32_t> ids;
    ids.reserve(_simInstancesByID.Count());
    for (const auto& [id, instance] : _simInstancesByID) ids.push_back(id.RawEncodedID());
    Core::Algorithms::MergeSort(ids);
    Core::Hashing::FNVHasher hasher;
    hasher.Combine(_simInstancesByID.Count());
    for (const uint32_t encodedID : ids) hasher.Combine(static_cast<int32_t>(encodedID));
    return *(_cachedInstanceHash = hasher.Hash());
}

// Client and server compare the hash before and after each command, so it must always be computed in the same way.
int32_t Simulation::GetStateHash() const {
    return Core::Hashing::FNVHasher::Create().Combine(RandomHash()).Combine(InstanceHash()).Hash();
}

int32_t Simulation::GetStateHashDebug(std::string_view, bool isClientSim, bool, std::string& trace) const {
    if (isClientSim || !_cachedInstanceHash) {
        trace += Format("SimeInstanceCount: {0}\n", _simInstancesByID.Count());
        for (const auto& [id, instance] : _simInstancesByID) trace += Format("{0}-", id.RawEncodedID());
    }
    trace += Format("RandomHashCode: {0}\nCachedInstanceHash: {1}\n", RandomHash(), InstanceHash());
    return Simulation::GetStateHash();
}

} // namespace Qz::DeferredSim
