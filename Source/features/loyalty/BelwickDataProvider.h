#pragma once
// The VIP page. It shows the player's tier and how long it lasts, the progress towards the next tier, and the perks of
// each tier.
//
//     links->OpenLink("internal://intent/Belwick", {});
//
// The account service provides the player's status and the requirements of the tiers. The names, images and colours of
// the tiers are content ("belwick"). Guests have no status and are asked to sign in.
#include "features/MetaDataProvider.h"
#include "game/loyalty/CorvathViews.h"
#include "game/loyalty/ProtoVIP.h"

namespace Brackwen::Client {

class VIPTierPerksModel final : public NamedModelCollection {
public:
    VIPTierPerksModel(const Sim::Proto::BelwickTier& tier, int32_t pointsToObtain,
                      const Sim::CorvathVIPConfigView::TierEntry& entry);
    static void Describe(DescriptionOf<VIPTierPerksModel>& type);

    Own<SpriteModel> Icon;
    Own<StringModel> TierUpAmount, DurationDays; // in the tier's colour
    Own<BoolModel> PrioritySupport, PersonalHost;
};

class BelwickDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<BelwickDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override;

    Own<BoolModel> IsAnonymous, IsLoggedIntoFacebook, IsLoggedIntoSignInWithApple, ShowFacebookLogin,
        ShowSignInWithApple;
    Own<BoolModel> ShowBenefitsButton; // true if the player's status is known; otherwise, the status below is empty
    Own<IntModel> DaysLeft;
    Own<StringModel> TierName;
    Own<SpriteModel> CurrentTierIcon, CurrentTierBigIcon, NextTierIcon;
    Own<BoolModel> ShowNextTierIconModel;
    Own<ColorModel> VIPColorModel{Color{1, 1, 1, 1}};
    // Points needed to keep the tier, and to reach the next tier: "120/400".
    Own<StringModel> CurrentStatusTierPoints, NextStatusTierPoints;
    Own<BoundedNumberModel> ProgressModel{0.0f, 1.0f, 0.0f};                    // progress towards the next tier
    Own<BoundedNumberModel> VIPIconRetainAmountProgressModel{0.0f, 1.0f, 0.0f}; // points needed to keep the tier
    Own<ArrayModel> TierPerks; // VIPTierPerksModels, starting with the second tier

private:
    void ShowStatus(const Sim::CorvathVIPCurrentStatusView& status, const Sim::Proto::ProtoVIP& vip);
    Task<> ShowPerks(Ref<Sim::Proto::ProtoVIP> vip);
};

} // namespace Brackwen::Client
