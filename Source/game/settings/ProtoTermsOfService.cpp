#include "game/settings/ProtoTermsOfService.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

void ProtoTermsOfService::Describe(DescriptionOf<ProtoTermsOfService>& type) {
    ProtoDescription b(type);
    b.Instance("terms_of_service");
    QZ_KEY(Title, "title");
    QZ_KEY(UpdateMessage, "update_message");
    QZ_KEY(Message, "text");
    QZ_KEY(ButtonText, "button_text");
    QZ_KEY(TermsOfServiceLinkText, "terms_of_service_link_text");
    QZ_KEY(PrivacyPolicyLinkText, "privacy_policy_link_text");
    QZ_KEY(TermsOfServiceWebLinkAddress, "terms_of_service_weblink");
    QZ_KEY(PrivacyPolicyWebLinkAddress, "privacy_policy_weblink");
}

} // namespace Brackwen::Sim::Proto
