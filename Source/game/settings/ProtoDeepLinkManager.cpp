#include "game/settings/ProtoDeepLinkManager.h"

#include "content/ProtoDescription.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Sim::Proto {

void ProtoDeepLinkManager::Describe(DescriptionOf<ProtoDeepLinkManager>& type) {
    ProtoDescription b(type);
    b.Instance("deep_link_config");
    b.Field("Mappings", &ProtoDeepLinkManager::Mappings).Mark(Serialization::SerializedField());
}

void ProtoDeepLinkManager::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    for (const auto& [name, child] : json.GetChild("mappings").ChildNodes())
        if (std::string target; child.GetValue(target)) Mappings[ToLower(name)] = ToLower(target);
}

} // namespace Brackwen::Sim::Proto
