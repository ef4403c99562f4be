#pragma once
// Classifies device models by their performance.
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

    Level GetDeviceLevel(std::string_view identifier) const; // Medium for unlisted models

private:
    HashSet<std::string> _highEnd, _lowEnd;
};

void Describe(DescriptionOf<ProtoDeviceLevels::Level>& type);

} // namespace Brackwen::Sim::Proto
