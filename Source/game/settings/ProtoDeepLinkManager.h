#pragma once
// Aliases for deep links, such as "mail" for "internal://intent/mail".
//
//     if (const std::string* link = links->Mappings.Find("mail")) …
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "runtime/collections/Dictionary.h"

namespace Brackwen::Sim::Proto {

class ProtoDeepLinkManager : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoDeepLinkManager>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    Dictionary<std::string, std::string> Mappings; // links by alias, both in lower case
};

} // namespace Brackwen::Sim::Proto
