#include "game/liveevents/ProtoToaster.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(eToasterType, Basic, Tournament, Jackpot)

QZ_CONTENT(ProtoToaster, Category("toasters"), QZ_KEY(Title, "title"), QZ_KEY(Message, "message"),
           QZ_KEY(IconImage, "image_icon"), QZ_KEY(BackingImage, "image_backing"), QZ_KEY(ToasterType, "toaster_type"),
           QZ_KEY(DeepLinkURI, "deep_link_uri"))

} // namespace Brackwen::Sim::Proto
