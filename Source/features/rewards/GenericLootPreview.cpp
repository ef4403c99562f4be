#include "features/rewards/GenericLootPreview.h"

#include "engine/ui/DescribeComponent.h"
#include "features/rewards/CombinedLoot.h"
#include "features/rewards/PotentialLootItemData.h"
#include "game/HardCodedStrings.h"
#include "game/loot/PrizeBoxes.h"
#include "game/store/EconEQMetaData.h"

namespace Brackwen::Client {

void GenericLootPreviewDataProvider::Describe(DescriptionOf<GenericLootPreviewDataProvider>& type) {
    using Self = GenericLootPreviewDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, LootItems, LootItemsCombine, BonusLootItems, IsSingleItem, IsMultiItem, IsMultiItemBonus,
            IsTwoItemBonus, IsThreeItemBonus, IsSomeItemBonus, CanClaim, IsLocked, PotentialRolls, Title, SpriteModel)
}

void GenericLootPreviewDataProvider::Initialize(const Ref<IIntent>& intent) {
    _intent = intent.As<GenericLootPreviewIntent>();
    if (!_intent) return;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    for (const auto& [list, loot] :
         {std::pair(LootItems.Get(), &_intent->Loots), {BonusLootItems.Get(), &_intent->BonusLoots}}) {
        const int32_t total = PotentialLootItemData::TotalWeight(*loot);
        for (const Sim::PotentialLoot& each : *loot)
            list->Add(New<PotentialLootItemData>(
                actions, list->Count(), each,
                LootDisplay{.DropChance = PotentialLootItemData::GetDropChance(each.Weight, total),
                            .HidesUncertainAmount = true}));
    }
    for (const auto& line : CombineLoot(_intent->Loots, Services()))
        LootItemsCombine->Add(New<PotentialLootItemData>(actions, line));
    ShowLootLayout(*this, LootItems->Count(), BonusLootItems->Count(), LootItemsCombine->Count());
    CanClaim->Set(_intent->ClaimAble);
    IsLocked->Set(_intent->IsLocked);
    PotentialRolls->Set(_intent->PotentialRolls);
    Title->Set(_intent->Title);
    SpriteModel->Set(_intent->HeaderSprite);
}

void GenericLootPreviewDataProvider::GenericLootClaimAction() const {
    if (_intent && _intent->ClaimAble && _intent->ClaimAction) _intent->ClaimAction();
}

void GenericLootPreviewDataProvider::GenericLootCloseAction() const {
    if (_intent && _intent->CloseAction) _intent->CloseAction();
}

QZ_COMPONENT(GenericLootPreviewDialog, BrackwenStackedPanel)

void GenericLootPreviewDialog::Show() {
    BrackwenStackedPanel::Show();
    _actions.On(_uiActionReg, "generic_loot_preview_click_yes", this, &GenericLootPreviewDialog::OnClaim);
    _actions.On(_uiActionReg, "generic_loot_preview_click_no", this, &GenericLootPreviewDialog::OnClose);
}

void GenericLootPreviewDialog::Hide() {
    _actions.UnsubscribeAll();
    BrackwenStackedPanel::Hide();
}

void GenericLootPreviewDialog::OnClaim() {
    const auto data = GetDataProvider<GenericLootPreviewDataProvider>();
    if (!data || AreActionsComplete()) return;
    data->GenericLootClaimAction();
    if (data->CloseAfterClaim()) CloseWithoutAction();
}

void GenericLootPreviewDialog::OnClose() {
    const auto data = GetDataProvider<GenericLootPreviewDataProvider>();
    if (AreActionsComplete()) return;
    if (data) data->GenericLootCloseAction();
    CloseWithoutAction();
}

void ShowLootPreview(const MetaServices& services, const Ref<GenericLootPreviewIntent>& intent,
                     const std::string& panel) {
    services.Panels().ActivatePanel(panel, UILayerId::LocalPopupLayer6,
                                    {{&TypeOf<GenericLootPreviewDataProvider>(), intent}});
}

Ref<GenericLootPreviewIntent> CreatePrizeBoxPreview(const MetaServices& services, const Sim::Proto::ProtoPrizeBox& box,
                                                    const std::string& econSource,
                                                    const IResourceMultiplierTable* multipliers) {
    const auto context = New<MetaSimContext>(services.Player);
    const IResourceMultiplierTable* playersMultipliers = services.Player->EconEQMetaData().Get();
    const RewardOptions options{.Source = econSource, .Multipliers = multipliers ? multipliers : playersMultipliers};
    const auto intent = New<GenericLootPreviewIntent>();
    intent->Title = services.Text(HardCodedProtoIDs::Strings::Rewards);
    intent->HeaderSprite = box.Icon;
    if (box.Loot) intent->Loots = Sim::PreviewLoot(*box.Loot, context, options);
    if (box.BonusLoot) intent->BonusLoots = Sim::PreviewLoot(*box.BonusLoot, context, options);
    intent->PotentialRolls = box.PotentialRolls;
    return intent;
}

} // namespace Brackwen::Client
