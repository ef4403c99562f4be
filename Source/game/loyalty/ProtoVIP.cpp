#include "game/loyalty/ProtoVIP.h"

namespace Brackwen::Sim::Proto {

COMPONENT(BelwickTier, KEY(Tier, "tier"), KEY(Name, "name"), KEY(Image, "image"), KEY(BigImage, "big_image"),
          KEY(Color, "color"), KEY(PrioritySupport, "priority_support"))

CONTENT(ProtoVIP, Instance("belwick"), KEY(PointsPerIAPPurchase, "points_per_iap_dollar"),
        KEY(BelwickTiers, "tier_definitions"))

} // namespace Brackwen::Sim::Proto
