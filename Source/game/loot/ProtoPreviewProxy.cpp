#include "game/loot/ProtoPreviewProxy.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

void ProtoPreviewProxy::Describe(DescriptionOf<ProtoPreviewProxy>& type) {
    ProtoDescription b(type);
    b.Category("preview_proxies");
    QZ_KEY(Icon, "icon");
    QZ_KEY(FriendlyName, "friendly_name");
    QZ_KEY(FriendlyDescription, "friendly_description");
    QZ_KEY(RealmColor, "realm_color");
    QZ_KEY(Quality, "quality");
}

} // namespace Brackwen::Sim::Proto
