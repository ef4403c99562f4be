#pragma once
// The screen of the season pass: the milestones with their gifts, the bonus bank after them, and the time that is left.
// Milestones that were reached since the last visit fill up while the player watches.
//
//     panels->ActivatePanel("SeasonPassDialog", UILayerId::LocalPopupLayer4_5,
//                           {{&TypeOf<ZidorPassMainScreenProvider>(), nullptr}});
//
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "claim_normal_pass_reward", "ActionParams": ["."]}
//
// "claim_gold_pass_reward", "preview_zidor_pass_loot_normal" and "…_golden" get the reward's model, too. All four also
// take the milestone's MileStoneIndex instead. "claim_bonus_bank_reward" and "open_purchase_zidor_pass_offer" have no
// parameter. "close_zidor_pass" closes the screen, unless gifts are still on their way; it then triggers
// "zidor_pass_closes", which closes the dialog.
#include "engine/device/Preferences.h"
#include "features/MetaDataProvider.h"
#include "features/pass/PassCellModels.h"
#include "screens/binding/BinderServices.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

struct GenericLootPreviewIntent;

class ZidorPassMainScreenProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<ZidorPassMainScreenProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void OnAdd() override;
    void OnRemove() override;

    Own<ArrayModel> ZidorPassMainProgressCells; // ZidorPassMainProgressCellModels
    Own<ZidorPassBonusBankModel> BonusBankModel;
    Own<IntModel> CurrentMileStoneIndex;                     // from 1
    Own<StringModel> CurrentMilestonePassPointProgressValue; // "15/40"
    Own<FloatModel> CurrentMilestoneProgress;                // progress to the current milestone, from 0 to 1
    Own<BoolModel> IsPurchaseGoldPass;
    Own<BoolModel> OpenPopupPurchaseVFX; // the player has asked for the golden pass, whose offer opens in a moment
    Ref<TimerModel> TimeRemaining;

private:
    using Cell = ZidorPassMainProgressCellModel;
    using Reward = Ref<ZidorPassMileStoneRewardModel>;

    bool IsProcessing() const noexcept { return _works > 0; }
    Ref<Cell> CellAt(int32_t index) const;
    void Refresh();
    void ShowCell(Cell& cell) const;

    // Returns how many were shown when the pass was last open in this season, on this device. From now on, all count as
    // shown.
    int32_t TakeShownMileStones() const;
    Task<> ShowNewMileStones();

    // ZidorPassClaims.cpp
    void ListenToClaims();
    void Claim(const Reward& reward);
    Ref<GenericLootPreviewIntent> PreviewOf(const ZidorPassMileStoneRewardModel& reward) const;
    void Preview(const Reward& reward);
    Task<> ClaimMileStone(Reward reward);
    Task<> ClaimBonusBank();
    struct ResourceFlight { // how gifts fly out; `Sound` is only for resources, such as chips
        Ref<LootVomitData> (*Describe)(const GeneratedLoot& gift);
        const char* Sound;
    };
    Task<> ShowGifts(std::vector<GeneratedLoot> loot, Ref<LootVomitModel> origin, ResourceFlight resources);

    Task<> OpenGoldenPassOffer(const char* entry, bool hasSparks = false); // `entry` says what opens the offer
    void Explain();
    void OfferGoldenPassOnClosing();
    void Close();

    Ref<ZidorPassManager> _zidorPassManager;
    Ref<Engine::Preferences> _preferences;
    Ref<IDeepLinks> _deepLinkManager;
    int32_t _reachedMileStones = 0, _shownMileStones = 0;
    int32_t _works = 0; // claims and gifts that are under way
    bool _isAnimating = false;
    bool _isOpen = false;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
