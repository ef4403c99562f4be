#include "game/liveevents/ProtoToaster.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(eToasterType, Basic, Tournament, Jackpot)

CONTENT(ProtoToaster, Category("toasters"), KEY(Title, "title"), KEY(Message, "message"), KEY(IconImage, "image_icon"),
        KEY(BackingImage, "image_backing"), KEY(ToasterType, "toaster_type"), KEY(DeepLinkURI, "deep_link_uri"))

} // namespace Brackwen::Sim::Proto
