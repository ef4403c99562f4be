#include "simulation/SimObject.h"

#include "core/logging/QzLogger.h"
#include "runtime/text/Format.h"
#include "serialization/Markup.h"
#include "simulation/Simulation.h"

#include <algorithm>

namespace Qz::DeferredSim {

void ISimInstance::Describe(DescriptionOf<ISimInstance>& type) {
    type.Property("Sim", &ISimInstance::Sim);
    type.Property("InstanceID", &ISimInstance::InstanceID);
}

void ISimHierarchicalNode::Describe(DescriptionOf<ISimHierarchicalNode>& type) {
    type.Property("Parent", &ISimHierarchicalNode::Parent);
    type.Property("Children", &ISimHierarchicalNode::Children);
}

void ISimObject::Describe(DescriptionOf<ISimObject>& type) {
    type.Implements<ISimInstance>().Implements<ISimHierarchicalNode>();
}

void SimObject::Describe(DescriptionOf<SimObject>& type) {
    using Serialization::SerializedField;
    type.Implements<ISimObject>().Implements<Core::IEventPublisher>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("_children", &SimObject::_children).Mark(SerializedField());
    type.Field("_parent", &SimObject::_parent).Mark(SerializedField());
    type.Field("_instanceID", &SimObject::_instanceID).Mark(SerializedField());
    type.Field("_sim", &SimObject::_sim).Mark(SerializedField());
    type.Property("Sim", &SimObject::Sim);
    type.Property("InstanceID", &SimObject::InstanceID);
    type.Property("Parent", &SimObject::Parent);
    type.Property("Children", &SimObject::Children);
}

std::vector<Ref<ISimHierarchicalNode>> SimObject::Children() const {
    std::vector<Ref<ISimHierarchicalNode>> children;
    children.reserve(_children.size());
    for (const WeakRef<ISimHierarchicalNode>& child : _children)
        if (Ref<ISimHierarchicalNode> alive = child.Lock()) children.push_back(std::move(alive));
    return children;
}

void SimObject::AddChild(const Ref<ISimHierarchicalNode>& given) {
    const Ref<ISimHierarchicalNode> child = given;
    const Ref<ISimHierarchicalNode> self = RefTo(this);
    const Ref<Simulation> sim = Sim();
    const auto instance = child.As<ISimInstance>();
    const bool isFromElsewhere = instance && instance->Sim() != sim;
    if (isFromElsewhere && !sim)
        throw InvalidOperationException(
            Format("{0} belongs to a simulation and can't become a child of {1}, which belongs to none", child, self));
    if (const Ref<ISimHierarchicalNode> parent = child->Parent(); parent && parent != self) parent->RemoveChild(child);
    if (isFromElsewhere) instance->SetSim(sim);

    if (std::ranges::find(_children, child) != _children.end()) return;
    _children.push_back(child);
    _ownedChildren.push_back(child);
    child->SetParent(self);
}

void SimObject::RemoveChild(const Ref<ISimHierarchicalNode>& given) {
    const Ref<ISimHierarchicalNode> child = given; // keeps the child alive, because only this object may refer to it
    const auto at = std::ranges::find(_children, child);
    if (at == _children.end()) return;
    _children.erase(at);
    std::erase(_ownedChildren, child);
    child->SetParent({});
}

// AddChild() and RemoveChild() of the parents call SetParent() again, until both sides agree.
void SimObject::SetParent(const Ref<ISimHierarchicalNode>& newParent) {
    const Ref<ISimHierarchicalNode> oldParent = Parent();
    if (newParent == oldParent) return;
    const Ref<ISimHierarchicalNode> self = RefTo(this);
    _parent = newParent;
    if (oldParent) oldParent->RemoveChild(self);
    if (newParent) newParent->AddChild(self);
}

void SimObject::SetSim(const Ref<Simulation>& newSim) {
    const Ref<ISimInstance> self = RefTo(this);
    if (const Ref<Simulation> oldSim = Sim()) oldSim->RemoveFromSim(self);
    if (newSim) newSim->AddToSim(self);
}

void SimObject::RegisterToSim(const Ref<Simulation>& sim, const SimInstanceID& instanceID) {
    const Ref<Simulation> oldSim = Sim();
    _sim = sim;
    _instanceID = instanceID;
    OnSimChanged(oldSim, sim);
}

void SimObject::RemoveFromSim() {
    const Ref<Simulation> oldSim = Sim();
    // The simulation unregisters the object and then calls RemoveFromSim() again.
    if (oldSim) oldSim->RemoveFromSim(RefTo(this));
    if (_sim.IsEmpty()) return;
    _sim = {};
    _instanceID = {};
    OnSimChanged(oldSim, {});
}

void SimObject::OnSimLoaded() {
    _ownedChildren = Children();
    if (_ownedChildren.size() == _children.size()) return;
    const std::string message =
        Format("{0} ({1}) lost {2} of its children when it was stored: no stored member of any object held them",
               GetType(), _instanceID, _children.size() - _ownedChildren.size());
#ifdef NDEBUG
    Core::QzLogger::LogError(Simulation::LogChannel, message);
    std::erase_if(_children, [](const WeakRef<ISimHierarchicalNode>& child) { return !child.IsAlive(); });
#else
    throw InvalidOperationException(message);
#endif
}

Ref<Core::DirectEventDispatcher> SimObject::EventDispatcher() const {
    const Ref<Simulation> sim = Sim();
    return sim ? sim->EventDispatcher() : nullptr;
}

void SimObject::Publish(const Core::EventPayload& event) { Core::Publish(EventDispatcher(), RefTo(this), event); }

Core::EventGroupScope SimObject::PublishGroup(const Core::EventPayload& event) {
    return Core::PublishEventGroup(EventDispatcher(), RefTo(this), event);
}

} // namespace Qz::DeferredSim
