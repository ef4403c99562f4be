#pragma once
// The VIP program: how many points purchases earn, and what the tiers look like.
//
//     "belwick": {"points_per_iap_dollar": 10, "tier_definitions": [{"tier": 1, "name": "^Bronze^", "image": "bronze"}]}
#include "content/Names.h"
#include "content/ProtoDescription.h"
#include "core/localization/LocalizedString.h"

namespace Brackwen::Sim::Proto {

class BelwickTier final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<BelwickTier>& type);

    int32_t Tier = 0;
    Ref<LocalizedString> Name;
    std::string Image, BigImage, Color;
    bool PrioritySupport = false;
};

class ProtoVIP final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoVIP>& type);

    int32_t PointsPerIAPPurchase = 0; // points per whole dollar
    Array<Ref<BelwickTier>> BelwickTiers;
};

} // namespace Brackwen::Sim::Proto
