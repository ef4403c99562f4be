#pragma once
// Refers to a simulation object from a command. Only the object's id is stored and sent, so the receiver must look up
// the object before using it.
//
//     class FinishQuestCmd : public Object, public ISimCommand {
//         explicit FinishQuestCmd(const Ref<Quest>& quest) : _quest(quest) {}
//         void ResolveSimInstances(Simulation& sim) override { _quest.RequireResolve(sim); }
//         const Ref<Quest>& Target() const { return _quest.Instance(); }     // null until it is looked up
//         SimInstanceRef<Quest> _quest;
//     };
//
//     Resolve(_quests, sim);                       // looks up all references in a list or dictionary
#include "content/ResolveParam.h"
#include "runtime/types/Describe.h"
#include "simulation/Simulation.h"

namespace Qz::DeferredSim {

class SimInstanceNotFoundException : public Exception {
public:
    SimInstanceNotFoundException(const SimInstanceID& instanceID, const Type& expectedType);
    const SimInstanceID& InstanceID() const noexcept { return _instanceID; }
    const Type& ExpectedType() const noexcept { return *_expectedType; }

private:
    SimInstanceID _instanceID;
    const Type* _expectedType;
};

// The part of SimInstanceRef<T> that doesn't depend on T. References are equal if their ids are equal.
class AnySimInstanceRef {
public:
    AnySimInstanceRef() = default;

    bool HasValue() const noexcept { return !_instanceID.IsNull(); }
    const SimInstanceID& InstanceID() const noexcept { return _instanceID; }

    bool operator==(const AnySimInstanceRef& other) const noexcept { return _instanceID == other._instanceID; }
    int32_t GetHashCode() const { return _instanceID.GetHashCode(); }

protected:
    explicit AnySimInstanceRef(SimInstanceID instanceID) : _instanceID(std::move(instanceID)) {}
    static void Describe(TypeDescription& type);
    bool CheckHasValue(const Type& type, ResolveParam param) const;
    std::string ToString(const Type& type, const Object* instance) const;

    SimInstanceID _instanceID;
};

template<class T> class SimInstanceRef : public AnySimInstanceRef {
public:
    SimInstanceRef() = default;
    SimInstanceRef(Ref<T> instance)
        : AnySimInstanceRef(instance ? instance->InstanceID() : SimInstanceID()), _instance(std::move(instance)) {}
    SimInstanceRef(SimInstanceID instanceID, Ref<T> instance = {})
        : AnySimInstanceRef(std::move(instanceID)), _instance(std::move(instance)) {}
    static void Describe(DescriptionOf<SimInstanceRef>& type) {
        AnySimInstanceRef::Describe(type);
        type.Property("Instance", &SimInstanceRef::Instance);
    }

    const Ref<T>& Instance() const noexcept { return _instance; }

    // Looks up the object. Throws SimInstanceNotFoundException if the object doesn't exist. A null reference also
    // throws, unless `param` allows it.
    void RequireResolve(const Simulation& sim, ResolveParam param = ResolveParam::NoNull) {
        if (!CheckHasValue(TypeOf<T>(), param)) return;
        if (!Resolve(sim)) throw SimInstanceNotFoundException(_instanceID, TypeOf<T>());
    }
    bool Resolve(const Simulation& sim) {
        if (!HasValue()) return false;
        _instance = sim.GetSimInstance<T>(_instanceID);
        return _instance != nullptr;
    }

    // Returns a reference to the same object if the object has been looked up and is a U. Otherwise, returns a null
    // reference.
    template<class U> SimInstanceRef<U> Cast() const { return _instance.template As<U>(); }
    std::string ToString() const { return AnySimInstanceRef::ToString(TypeOf<T>(), _instance.AsObject()); }

private:
    Ref<T> _instance;
};

namespace Detail {
template<class T> SimInstanceRef<T>& ReferenceIn(SimInstanceRef<T>& element) { return element; }
template<class K, class T> SimInstanceRef<T>& ReferenceIn(std::pair<const K, SimInstanceRef<T>>& element) {
    return element.second;
}
} // namespace Detail

// Looks up all objects, in the order of the list. Throws at the first failure.
template<class List>
void RequireResolve(List& references, const Simulation& sim, ResolveParam param = ResolveParam::NoNull) {
    for (auto& element : references) Detail::ReferenceIn(element).RequireResolve(sim, param);
}
// Looks up all objects, even after a failure. Returns false if any object wasn't found.
template<class List> bool Resolve(List& references, const Simulation& sim) {
    bool allWereFound = true;
    for (auto& element : references) allWereFound &= Detail::ReferenceIn(element).Resolve(sim);
    return allWereFound;
}

} // namespace Qz::DeferredSim
