#pragma once
// The dialog that previews the possible contents of a prize box or a season pass reward.
//
//     const auto intent = New<GenericLootPreviewIntent>();
//     intent->Title = "Rewards";
//     intent->Loots = PreviewLoot(*milestone->Rewards, context);
//     intent->ClaimAble = true, intent->ClaimAction = [this] { Claim(); };
//     ShowLootPreview(services, intent);
//
//     ShowLootPreview(services, CreatePrizeBoxPreview(services, *box, "offers"));
#include "features/MetaDataProvider.h"
#include "game/loot/LootPreview.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Sim::Meta {
class IResourceMultiplierTable;
}

namespace Brackwen::Client {

struct GenericLootPreviewIntent final : IntentRecord {
    std::vector<Sim::PotentialLoot> Loots, BonusLoots;
    std::function<void()> ClaimAction, CloseAction; // both may be empty
    bool ClaimAble = false, CloseAfterClaim = false;
    std::string Title, HeaderSprite;
    int32_t PotentialRolls = 1; // number of times the bonus is rolled
    bool IsLocked = false;
};

class GenericLootPreviewDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<GenericLootPreviewDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a GenericLootPreviewIntent

    bool CloseAfterClaim() const { return _intent && _intent->CloseAfterClaim; }
    void GenericLootClaimAction() const; // does nothing if there is nothing to claim
    void GenericLootCloseAction() const;

    Own<ArrayModel> LootItems, LootItemsCombine, BonusLootItems; // PotentialLootItemData objects
    Own<BoolModel> IsSingleItem, IsMultiItem, IsMultiItemBonus, IsTwoItemBonus, IsThreeItemBonus, IsSomeItemBonus;
    Own<BoolModel> CanClaim, IsLocked;
    Own<IntModel> PotentialRolls;
    Own<StringModel> Title;
    Own<SpriteModel> SpriteModel;

private:
    Ref<GenericLootPreviewIntent> _intent;
};

// The dialog's buttons trigger "generic_loot_preview_click_yes" and "generic_loot_preview_click_no".
class GenericLootPreviewDialog final : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<GenericLootPreviewDialog>& type);
    void Show() override;
    void Hide() override;
    void OnBackButtonPressed() override { OnClose(); }

private:
    void OnClaim();
    void OnClose();

    ActionSubscriber _actions;
};

void ShowLootPreview(const MetaServices& services, const Ref<GenericLootPreviewIntent>& intent,
                     const std::string& panel = "GenericLootPreviewDialog");

// If `multipliers` is null, the player's own multipliers are used.
Ref<GenericLootPreviewIntent> CreatePrizeBoxPreview(const MetaServices& services, const Sim::Proto::ProtoPrizeBox& box,
                                                    const std::string& econSource,
                                                    const IResourceMultiplierTable* multipliers = nullptr);

} // namespace Brackwen::Client
