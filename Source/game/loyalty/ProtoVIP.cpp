#include "game/loyalty/ProtoVIP.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT_PART(BelwickTier, QZ_KEY(Tier, "tier"), QZ_KEY(Name, "name"), QZ_KEY(Image, "image"),
                QZ_KEY(BigImage, "big_image"), QZ_KEY(Color, "color"), QZ_KEY(PrioritySupport, "priority_support"))

QZ_CONTENT(ProtoVIP, Instance("belwick"), QZ_KEY(PointsPerIAPPurchase, "points_per_iap_dollar"),
           QZ_KEY(BelwickTiers, "tier_definitions"))

} // namespace Brackwen::Sim::Proto
