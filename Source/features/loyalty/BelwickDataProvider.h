#pragma once
// The VIP page: the player's tier and how long it lasts, the points towards the next one, and what each tier gives.
//
//     links->OpenLink("internal://intent/Belwick", {});
//
// The account service knows the player's status and what the tiers require; their names, pictures and colours are
// content ("belwick"). Guests have no status there, and are asked to sign in.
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
    Own<BoolModel> ShowBenefitsButton; // the player's status is known; otherwise everything below is empty
    Own<IntModel> DaysLeft;
    Own<StringModel> TierName;
    Own<SpriteModel> CurrentTierIcon, CurrentTierBigIcon, NextTierIcon;
    Own<BoolModel> ShowNextTierIconModel;
    Own<ColorModel> VIPColorModel{Color{1, 1, 1, 1}};
    Own<StringModel> CurrentStatusTierPoints, NextStatusTierPoints; // "120/400": to keep the tier, and to rise
    Own<BoundedNumberModel> ProgressModel{0.0f, 1.0f, 0.0f};        // towards the next tier
    Own<BoundedNumberModel> VIPIconRetainAmountProgressModel{0.0f, 1.0f, 0.0f}; // the points that keep the tier
    Own<ArrayModel> TierPerks; // VIPTierPerksModels, from the second tier on

private:
    void ShowStatus(const Sim::CorvathVIPCurrentStatusView& status, const Sim::Proto::ProtoVIP& vip);
    Task<> ShowPerks(Ref<Sim::Proto::ProtoVIP> vip);
};

} // namespace Brackwen::Client
