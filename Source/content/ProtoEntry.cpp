#include "content/ProtoEntry.h"

#include "content/ProtoTrace.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

using Serialization::SerializedField;

static thread_local ProtoTrace* sTrace = nullptr;

ProtoTrace::ProtoTrace() noexcept : _outer(std::exchange(sTrace, this)) {}
ProtoTrace::~ProtoTrace() { sTrace = _outer; }

void ProtoIdentifiable::AddToTrace() {
    if (sTrace) sTrace->_protos.push_back(RefTo(this));
}

void ProtoIdentifiable::Describe(DescriptionOf<ProtoIdentifiable>& type) {
    type.Mark(Serialization::SerializedType()
                  .PreSerialize(&ProtoIdentifiable::AddToTrace)
                  .PostDeserialize(&ProtoIdentifiable::AddToTrace));
    type.Field("_protoID", &ProtoIdentifiable::_protoID).Mark(SerializedField());
    type.Field("_protoPath", &ProtoIdentifiable::_protoPath).Mark(SerializedField());
    type.Property("ProtoID", &ProtoIdentifiable::ProtoID);
    type.Property("ProtoPath", &ProtoIdentifiable::ProtoPath);
}

std::string_view ProtoIdentifiable::ProtoName() const noexcept {
    return std::string_view(_protoPath).substr(_protoPath.rfind('.') + 1);
}

void ProtoIdentifiable::SetIdentity(int32_t protoID, std::string protoPath) {
    _protoID = protoID;
    _protoPath = std::move(protoPath);
}

Ref<ProtoEntry> ProtoEntry::Of(ProtoIdentifiable& proto) {
    if (Ref<ProtoEntry> entry = proto._entry.Lock()) return entry;
    auto entry = New<ProtoEntry>(proto.ProtoID());
    entry->_proto = RefTo(&proto);
    entry->_type = &proto.GetType();
    return entry;
}

void ProtoEntry::SetProto(Ref<ProtoIdentifiable> proto) {
    if (proto) proto->_entry = RefTo(this);
    // Only write the type if it changes, because other threads may be reading it. Loading doesn't change it.
    if (const Type* type = proto ? &proto->GetType() : nullptr; type != _type) _type = type;
    _proto = std::move(proto);
    _source.store(nullptr, std::memory_order_release);
}

void ProtoEntry::SetSource(IProtoSource& source, const Type& type) {
    _type = &type;
    _source.store(&source, std::memory_order_release);
}

void ProtoEntry::Load() {
    if (IProtoSource* source = _source.load(std::memory_order_acquire)) source->Load(*this);
}

} // namespace Qz::DeferredSim
