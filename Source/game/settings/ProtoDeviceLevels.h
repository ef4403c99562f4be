#pragma once
// How powerful a device is, by its model.
//
//     levels->GetDeviceLevel(deviceModel) == ProtoDeviceLevels::Level::High
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {

class ProtoDeviceLevels : public ProtoObject {
public:
    enum class Level : int32_t { Unknown, High, Medium, Low };

    static void Describe(DescriptionOf<ProtoDeviceLevels>& type);
    // Throws InvalidOperationException if one of the lists is missing.
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    Level GetDeviceLevel(std::string_view identifier) const; // Medium for a model that isn't listed

private:
    HashSet<std::string> _highEnd, _lowEnd;
};

void Describe(DescriptionOf<ProtoDeviceLevels::Level>& type);

} // namespace Brackwen::Sim::Proto
