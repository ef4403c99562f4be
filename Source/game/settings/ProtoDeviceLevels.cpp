#include "game/settings/ProtoDeviceLevels.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(ProtoDeviceLevels::Level, Unknown, High, Medium, Low)

void ProtoDeviceLevels::Describe(DescriptionOf<ProtoDeviceLevels>& type) {
    ProtoDescription b(type);
    b.Instance("device_levels");
    b.Field("_highEnd", &ProtoDeviceLevels::_highEnd).Mark(Serialization::SerializedField());
    b.Field("_lowEnd", &ProtoDeviceLevels::_lowEnd).Mark(Serialization::SerializedField());
}

static void ReadModels(const JsonNode& json, std::string_view key, HashSet<std::string>& models) {
    if (!json.GetValue(key, models))
        throw InvalidOperationException(std::string(key) + " does not contain an array of strings");
}

void ProtoDeviceLevels::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    ReadModels(json, "high_end", _highEnd);
    ReadModels(json, "low_end", _lowEnd);
}

ProtoDeviceLevels::Level ProtoDeviceLevels::GetDeviceLevel(std::string_view identifier) const {
    if (_highEnd.Contains(identifier)) return Level::High;
    return _lowEnd.Contains(identifier) ? Level::Low : Level::Medium;
}

} // namespace Brackwen::Sim::Proto
