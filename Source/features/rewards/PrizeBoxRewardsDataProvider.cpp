#include "features/rewards/PrizeBoxRewardsDataProvider.h"

#include "core/logging/QzLogger.h"
#include "features/rewards/CombinedLoot.h"
#include "game/HardCodedStrings.h"
#include "game/loot/PrizeBoxes.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

void PrizeBoxRewardsDataProvider::Describe(DescriptionOf<PrizeBoxRewardsDataProvider>& type) {
    using Self = PrizeBoxRewardsDataProvider;
    type.Base<SimpleRewardsDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, LootRewardItems, BonusLootRewardItems, BonusLootRewardRow1, BonusLootRewardRow2,
            HasBonusLootReward, ActiveBonusLoodRewardScrollView, ActiveRow2, BonusPrizeText, NoBonusPrizeText,
            BoxSpriteModel)
}

// Returns null for rewards that aren't shown to the player.
Ref<GeneratedLootItemData> PrizeBoxRewardsDataProvider::Add(const GeneratedLoot& loot, ArrayModel& list) {
    const auto item = GeneratedLootItemData::Create(loot, Services().Actions);
    if (!item) return nullptr;
    if (item->Amount->Value() <= 1) item->FriendlyAmount->Set("");
    list.Add(item);
    LootItems->Add(item);
    return item;
}

void PrizeBoxRewardsDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto rewards = intent.As<PrizeBoxRewardsIntent>();
    if (!rewards || rewards->Loot.empty()) return;
    _econSource = rewards->EconSource;
    _box = rewards->ProtoPrizeBox;
    if (_box) BoxSpriteModel->Set(_box->Icon);

    for (size_t i = 0; i + 1 < rewards->Loot.size(); ++i) Add(rewards->Loot[i], *BonusLootRewardItems);
    const int32_t bonus = BonusLootRewardItems->Count();
    HasBonusLootReward->Set(bonus > 0);
    (bonus > 0 ? BonusPrizeText : NoBonusPrizeText)
        ->Set(Services().Text(bonus > 0 ? Strings::BonusPrizeText : Strings::NoBonusDesc));
    ActiveRow2->Set(bonus > MAX_BONUS_LOOT_ITEM_IN_ROW);
    ActiveBonusLoodRewardScrollView->Set(bonus > MAX_BONUS_LOOT_ITEM_DISPLAY_IN_GRID);
    if (!ActiveBonusLoodRewardScrollView->Value())
        for (int32_t i = 0; i < bonus; ++i)
            (i < MAX_BONUS_LOOT_ITEM_IN_ROW ? BonusLootRewardRow1 : BonusLootRewardRow2)
                ->Add(BonusLootRewardItems->At(i));

    const auto main = Add(rewards->Loot.back(), *LootRewardItems);
    const std::string picture = main ? BoxPictureOf(main->Id->Value()) : "";
    if (picture.empty()) return QzLogger::LogWarning("ImageNotFound", "Could not found loot image type");
    main->Icon->Set(picture);
}

void PrizeBoxRewardsDataProvider::OnAdd() {
    SimpleRewardsDataProvider::OnAdd();
    _boxActions.On(Services().Actions, "prize_box_opens", this, [](PrizeBoxRewardsDataProvider& self) {
        if (self._box && !self._box->SFXClaimEvent.empty()) self.Services().Audio->PostEvent(self._box->SFXClaimEvent);
    });
}

void PrizeBoxRewardsDataProvider::OnRemove() {
    _boxActions.UnsubscribeAll();
    SimpleRewardsDataProvider::OnRemove();
}

bool ShowPrizeBoxRewards(const MetaServices& services, const std::vector<GeneratedLoot>& loot,
                         const std::string& econSource, const Ref<Sim::Proto::ProtoPrizeBox>& box,
                         int32_t milestoneIndex, std::function<void(BrackwenStackedPanel&)> prepare) {
    if (loot.empty()) return false;
    const auto intent = New<PrizeBoxRewardsIntent>();
    intent->ProtoPrizeBox = box;
    intent->Loot = loot;
    intent->MilestoneIndex = milestoneIndex;
    intent->EconSource = econSource;
    return services.Panels().ActivatePanel(
               box && !box->RewardsTemplate.empty() ? box->RewardsTemplate : "PrizeBoxRewardsDialog",
               UILayerId::CelebrationLayer, {{&TypeOf<PrizeBoxRewardsDataProvider>(), intent}},
               StackInsertPosition::Active, std::move(prepare)) != BrackwenStackPanelManager::cNotOpened;
}

} // namespace Brackwen::Client
