#pragma once
// The texts and links of the dialog that asks players to accept the terms of service.
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "core/localization/LocalizedString.h"

namespace Brackwen::Sim::Proto {

class ProtoTermsOfService : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoTermsOfService>& type);

    Ref<LocalizedString> Title, UpdateMessage, Message, ButtonText;
    Ref<LocalizedString> TermsOfServiceLinkText, PrivacyPolicyLinkText;
    std::string TermsOfServiceWebLinkAddress, PrivacyPolicyWebLinkAddress;
};

} // namespace Brackwen::Sim::Proto
