#include "game/settings/StickersConfiguration.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

void StickersConfiguration::Describe(DescriptionOf<StickersConfiguration>& type) {
    ProtoDescription b(type);
    QZ_KEY(_requestStickersEnabled, "requests_enabled");
    b.Property("RequestAndDonateEnabled", &StickersConfiguration::RequestAndDonateEnabled);
}

} // namespace Brackwen::Sim::Proto
