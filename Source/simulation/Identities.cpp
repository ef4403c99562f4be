#include "core/hashing/FNVHasher.h"
#include "runtime/text/Format.h"
#include "serialization/Markup.h"
#include "simulation/SimInstanceID.h"
#include "simulation/SimTimerID.h"

namespace Qz::DeferredSim {

using Core::Hashing::FNVHasher;

void SimID::Describe(DescriptionOf<SimID>& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("_persistenceID", &SimID::_persistenceID).Mark(Serialization::SerializedField());
    type.Property("PersistenceID", &SimID::PersistenceID);
}

void SimInstanceID::Describe(DescriptionOf<SimInstanceID>& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("SimID", &SimInstanceID::_simID).Mark(Serialization::SerializedField());
    type.Field("_encodedID", &SimInstanceID::_encodedID).Mark(Serialization::SerializedField());
    type.Property("IsNull", &SimInstanceID::IsNull);
    type.Property("RawEncodedID", &SimInstanceID::RawEncodedID);
    type.Method("CompareTo", &SimInstanceID::CompareTo, {"other"});
}

int32_t SimInstanceID::CompareTo(const SimInstanceID& other) const noexcept {
    const auto order =
        _simID == other._simID ? _encodedID <=> other._encodedID : _simID.GetHashCode() <=> other._simID.GetHashCode();
    return order < 0 ? -1 : order > 0;
}

int32_t SimInstanceID::GetHashCode() const { return Core::Hashing::HashingUtils::Combine(_simID, _encodedID); }

std::string SimInstanceID::ToString() const { return Format("SimInstanceID: {0} ({1})", _encodedID, _simID); }

void SimTimerID::Describe(DescriptionOf<SimTimerID>& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("HandlerID", &SimTimerID::HandlerID).Mark(Serialization::SerializedField());
    type.Field("TimerID", &SimTimerID::TimerID).Mark(Serialization::SerializedField());
    type.Field("DueTime", &SimTimerID::DueTime).Mark(Serialization::SerializedField());
    type.Method("Remaining", &SimTimerID::Remaining, {"now"});
}

int32_t SimTimerID::GetHashCode() const {
    return FNVHasher::Create()
        .Combine(static_cast<int32_t>(HandlerID))
        .Combine(static_cast<int32_t>(TimerID))
        .Combine(DueTime.GetHashCode())
        .Hash();
}

std::string SimTimerID::ToString() const { return Format("SimTimer<{0}:{1}@{2}>", HandlerID, TimerID, DueTime); }

} // namespace Qz::DeferredSim
