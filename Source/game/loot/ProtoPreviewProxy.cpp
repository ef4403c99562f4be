#include "game/loot/ProtoPreviewProxy.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

void ProtoPreviewProxy::Describe(DescriptionOf<ProtoPreviewProxy>& type) {
    ProtoDescription b(type);
    b.Category("preview_proxies");
    KEY(Icon, "icon");
    KEY(FriendlyName, "friendly_name");
    KEY(FriendlyDescription, "friendly_description");
    KEY(RealmColor, "realm_color");
    KEY(Quality, "quality");
}

} // namespace Brackwen::Sim::Proto
