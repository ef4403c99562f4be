#pragma once
// The screen of the season pass: the milestones with their gifts, the bonus bank, and the remaining time. Milestones
// that were reached since the last visit are animated when the screen opens.
//
//     panels->ActivatePanel("SeasonPassDialog", UILayerId::LocalPopupLayer4_5,
//                           {{&TypeOf<ZidorPassMainScreenProvider>(), nullptr}});
//
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "claim_normal_pass_reward", "ActionParams": ["."]}
//
// "claim_gold_pass_reward", "preview_zidor_pass_loot_normal" and "preview_zidor_pass_loot_golden" also take the
// reward's model as the parameter. All four actions accept the milestone's MileStoneIndex instead.
// "claim_bonus_bank_reward" and "open_purchase_zidor_pass_offer" have no parameter. "close_zidor_pass" closes the
// screen, unless gifts are still being shown. It triggers "zidor_pass_closes" to close the dialog.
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
    Own<IntModel> CurrentMileStoneIndex;                     // starts at 1
    Own<StringModel> CurrentMilestonePassPointProgressValue; // "15/40"
    Own<FloatModel> CurrentMilestoneProgress;                // progress to the current milestone, from 0 to 1
    Own<BoolModel> IsPurchaseGoldPass;
    Own<BoolModel> OpenPopupPurchaseVFX; // true for a moment before the golden pass offer opens
    Ref<TimerModel> TimeRemaining;

private:
    using Cell = ZidorPassMainProgressCellModel;
    using Reward = Ref<ZidorPassMileStoneRewardModel>;

    bool IsProcessing() const noexcept { return _pendingClaims > 0; }
    Ref<Cell> CellAt(int32_t index) const;
    void Refresh();
    void ShowCell(Cell& cell) const;

    // Returns the number of milestones that were shown when the pass was last open in this season on this device. Then
    // stores the number of milestones that have been reached now.
    int32_t ExchangeShownMileStones() const;
    Task<> ShowNewMileStones();

    // Implemented in ZidorPassClaims.cpp.
    void ListenToClaims();
    void Claim(const Reward& reward);
    Ref<GenericLootPreviewIntent> PreviewOf(const ZidorPassMileStoneRewardModel& reward) const;
    void Preview(const Reward& reward);
    Task<> ClaimMileStone(Reward reward);
    Task<> ClaimBonusBank();
    struct ResourceFlight { // describes how gifts fly out; `Sound` is only played for resources, such as chips
        Ref<LootVomitData> (*Describe)(const GeneratedLoot& gift);
        const char* Sound;
    };
    Task<> ShowGifts(std::vector<GeneratedLoot> loot, Ref<LootVomitModel> origin, ResourceFlight resources);

    Task<> OpenGoldenPassOffer(const char* entry, bool hasSparks = false); // `entry` identifies the offer's trigger
    void ShowInfo();
    void OfferGoldenPassOnClosing();
    void Close();

    Ref<ZidorPassManager> _zidorPassManager;
    Ref<Engine::Preferences> _preferences;
    Ref<IDeepLinks> _deepLinkManager;
    int32_t _reachedMileStones = 0, _shownMileStones = 0;
    int32_t _pendingClaims = 0; // number of claims in progress, until their gifts have been shown
    bool _isAnimating = false;
    bool _isOpen = false;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
