#include "features/clubbingo/ClubZidorPayTableDataProvider.h"

#include "core/injection/Container.h"
#include "game/loot/LootPreview.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ClubTierRewardPrize, NamedModelCollection, Tier, RewardsModel)

void ClubZidorPayTableDataProvider::Describe(DescriptionOf<ClubZidorPayTableDataProvider>& type) {
    using Self = ClubZidorPayTableDataProvider;
    type.Base<PagedDialogDataProvider>();
    type.Constructor<>();
    type.Field("ClubTierRewards", &Self::ClubTierRewards);
    type.Injects(&Self::_metaSimProvider);
}

void ClubZidorPayTableDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto payTableIntent = intent.As<ClubZidorPayTableIntent>();
    if (!payTableIntent) return;
    const Sim::Proto::ProtoClubZidor& rules = *payTableIntent->ClubZidorRoom;
    DialogTitle->Set(TextOf(rules.FriendlyDialogTitle));
    SetupPages(rules.PaytablePages);
    const auto context = New<Sim::Meta::ClubRewardLootContext>(_metaSimProvider->Sim());
    for (const auto& tier : rules.Rewards) {
        const auto prize = New<ClubTierRewardPrize>();
        prize->Tier->Set(ClubTierRewards->Count() + 1);
        for (const auto& reward : tier->TierRewards)
            for (const PotentialLoot& loot : PreviewLoot(*reward->LootTable, context)) {
                if (!prize->RewardsModel->ContainsKey(loot.ProtoName))
                    prize->RewardsModel->Add(loot.ProtoName, New<IntModel>());
                const auto amount = prize->RewardsModel->At(loot.ProtoName);
                amount->Set(amount->Value() + loot.UpperRange);
            }
        ClubTierRewards->Add(prize);
    }
}

} // namespace Brackwen::Client
