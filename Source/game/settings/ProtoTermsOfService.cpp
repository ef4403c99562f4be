#include "game/settings/ProtoTermsOfService.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

void ProtoTermsOfService::Describe(DescriptionOf<ProtoTermsOfService>& type) {
    ProtoDescription b(type);
    b.Instance("terms_of_service");
    KEY(Title, "title");
    KEY(UpdateMessage, "update_message");
    KEY(Message, "text");
    KEY(ButtonText, "button_text");
    KEY(TermsOfServiceLinkText, "terms_of_service_link_text");
    KEY(PrivacyPolicyLinkText, "privacy_policy_link_text");
    KEY(TermsOfServiceWebLinkAddress, "terms_of_service_weblink");
    KEY(PrivacyPolicyWebLinkAddress, "privacy_policy_weblink");
}

} // namespace Brackwen::Sim::Proto
