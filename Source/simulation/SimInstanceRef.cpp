#include "simulation/SimInstanceRef.h"

#include "runtime/text/Format.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

SimInstanceNotFoundException::SimInstanceNotFoundException(const SimInstanceID& instanceID, const Type& expectedType)
    : Exception(Format("Failed to resolve SimInstanceRef<{0}> for instance ID: {1}", expectedType.Name(), instanceID)),
      _instanceID(instanceID), _expectedType(&expectedType) {}

void AnySimInstanceRef::Describe(TypeDescription& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("_instanceID", &AnySimInstanceRef::_instanceID).Mark(Serialization::SerializedField());
    type.Property("HasValue", &AnySimInstanceRef::HasValue);
    type.Property("InstanceID", &AnySimInstanceRef::InstanceID);
}

bool AnySimInstanceRef::CheckHasValue(const Type& type, ResolveParam param) const {
    if (!HasValue() && param == ResolveParam::NoNull)
        throw InvalidOperationException(Format("Null SimInstanceRef<{0}>", type.Name()));
    return HasValue();
}

std::string AnySimInstanceRef::ToString(const Type& type, const Object* instance) const {
    return Format("SimInstanceRef<{0}> - ID: {1}, Inst: {2}", type.Name(), _instanceID,
                  instance ? instance->ToString() : std::string());
}

} // namespace Qz::DeferredSim
