#include "features/loyalty/BelwickDataProvider.h"

#include "core/logging/QzLogger.h"
#include "core/stats/ClampedValue.h"
#include "features/services/engagement/WyCorvathManager.h"
#include "game/HardCodedProtoIDs.h"
#include "screens/frame/TaskExtensions.h"
#include "session/accounts/QzAuth.h"
#include "session/accounts/QzFacebookAuthProvider.h"

namespace Brackwen::Client {

using Sim::Proto::BelwickTier;

QZ_SCREEN_DATA(VIPTierPerksModel, NamedModelCollection, Icon, TierUpAmount, DurationDays, PrioritySupport, PersonalHost)

static std::string InColorOf(const BelwickTier& tier, const auto& text) {
    return Format("<color={0}>{1}</color>", tier.Color, text);
}

VIPTierPerksModel::VIPTierPerksModel(const BelwickTier& tier, int32_t pointsToObtain,
                                     const Sim::CorvathVIPConfigView::TierEntry& entry)
    : Icon(tier.Image), TierUpAmount(InColorOf(tier, pointsToObtain)),
      DurationDays(InColorOf(tier, entry.DurationDays)), PrioritySupport(tier.PrioritySupport),
      PersonalHost(entry.HasPersonalHost) {}

void BelwickDataProvider::Describe(DescriptionOf<BelwickDataProvider>& type) {
    using Self = BelwickDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, IsAnonymous, IsLoggedIntoFacebook, IsLoggedIntoSignInWithApple, ShowFacebookLogin,
            ShowSignInWithApple, ShowBenefitsButton, DaysLeft, TierName, CurrentTierIcon, CurrentTierBigIcon,
            NextTierIcon, ShowNextTierIconModel, VIPColorModel, CurrentStatusTierPoints, NextStatusTierPoints,
            ProgressModel, VIPIconRetainAmountProgressModel, TierPerks)
}

void BelwickDataProvider::Initialize(const Ref<IIntent>&) {
    Container& services = *_container.Lock();
    const std::string provider = services.Resolve<IAuthService>()->GetCurrentAuthProvider();
    IsAnonymous->Set(Services().Player->Loyalty()->IsAnonymousAccount());
    IsLoggedIntoFacebook->Set(provider == QzFacebookAuthProvider::cName);
    IsLoggedIntoSignInWithApple->Set(provider == "apple");
    ShowFacebookLogin->Set(IsLoggedIntoFacebook->Value() ||
                           (provider == QzAuth::cGuest && services.Resolve<FacebookSDKManager>()->IsAvailable()));

    const auto vip = Services().Content<Sim::Proto::ProtoVIP>(HardCodedProtoIDs::Belwick);
    const auto answer = services.Resolve<WyCorvathManager>()->CurrentStatusView;
    if (!IsAnonymous->Value() && answer && answer->CurrentStatusView && !vip->BelwickTiers.empty())
        ShowStatus(*answer->CurrentStatusView, *vip);
    DeferredClient::ForgetTask(ShowPerks(vip));
}

// The service numbers the tiers from 1, and may have more tiers than the content.
void BelwickDataProvider::ShowStatus(const Sim::CorvathVIPCurrentStatusView& status, const Sim::Proto::ProtoVIP& vip) {
    const auto count = static_cast<int32_t>(vip.BelwickTiers.size());
    const int32_t tierNumber = std::clamp(status.Tier, 1, count);
    const BelwickTier& tier = *vip.BelwickTiers[static_cast<size_t>(tierNumber - 1)];
    ShowBenefitsButton->Set(true);
    DaysLeft->Set(std::max(0, static_cast<int32_t>((status.EndTime - Services().Time->CoordinatedNow()).TotalDays())));
    TierName->Set(InColorOf(tier, TextOf(tier.Name)));
    CurrentTierIcon->Set(tier.Image);
    CurrentTierBigIcon->Set(tier.BigImage);
    const Engine::Color color = ColorModel(tier.Color).Value();
    VIPColorModel->Set(color.r, color.g, color.b, 0.3f);

    const auto points = static_cast<int32_t>(status.CurrentAmount);
    if (tierNumber == count) {
        for (const auto& text : {CurrentStatusTierPoints, NextStatusTierPoints}) text->Set(InColorOf(tier, points));
        return;
    }
    const BelwickTier& next = *vip.BelwickTiers[static_cast<size_t>(tierNumber)];
    const std::string current = InColorOf(tier, Format("{0}/", points));
    CurrentStatusTierPoints->Set(current + InColorOf(tier, static_cast<int32_t>(status.RetainAmount)));
    NextStatusTierPoints->Set(current + InColorOf(next, static_cast<int32_t>(status.TierUpAmount)));
    NextTierIcon->Set(next.Image);
    ShowNextTierIconModel->Set(true);
    const auto show = [&](BoundedNumberModel& bar, float amount) {
        bar.SetUntyped(
            New<FClamped>(FixedPointNumber::Zero, FixedPointNumber(status.TierUpAmount), FixedPointNumber(amount)));
    };
    show(*ProgressModel, status.CurrentAmount);
    show(*VIPIconRetainAmountProgressModel, status.RetainAmount);
}

// The points required for a tier are in the entry of the tier below. Without a network connection, no perks are shown.
Task<> BelwickDataProvider::ShowPerks(Ref<Sim::Proto::ProtoVIP> vip) {
    const auto fetching = _container.Lock()->Resolve<WyCorvathManager>()->FetchVIPConfig();
    co_await fetching.End();
    if (fetching.HasFailed())
        co_return QzLogger::LogNormal("Belwick", "The tiers can't be fetched: {0}", fetching.Failure());
    const auto& entries = fetching.Result()->TierEntries;
    ArrayModel::Elements perks;
    for (size_t i = 1; i < entries.size(); ++i) {
        const auto index = static_cast<size_t>(entries[i].Tier - 1);
        if (entries[i].Tier >= 1 && index < vip->BelwickTiers.size())
            perks.push_back(New<VIPTierPerksModel>(*vip->BelwickTiers[index],
                                                   static_cast<int32_t>(entries[i - 1].TierUpAmount), entries[i]));
    }
    TierPerks->AddRange(perks);
}

} // namespace Brackwen::Client
