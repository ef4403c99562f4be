#include "features/rewards/SimpleRewardsDataProvider.h"

#include "features/rewards/PrizeBoxOpening.h"
#include "features/rewards/RewardFlights.h"
#include "game/loot/PrizeBoxes.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

void SimpleRewardsDataProvider::Describe(DescriptionOf<SimpleRewardsDataProvider>& type) {
    using Self = SimpleRewardsDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, LootItems, PrizeBoxCount, PrizeBoxTotal, MilestoneIndex)
}

void SimpleRewardsDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto rewards = intent.As<SimpleRewardsIntent>();
    if (!rewards) return;
    for (const GeneratedLoot& loot : rewards->Loot)
        if (const auto item = GeneratedLootItemData::Create(loot, Services().Actions)) LootItems->Add(item);
    PrizeBoxCount->Set(rewards->PrizeBoxNumber);
    PrizeBoxTotal->Set(rewards->PrizeBoxTotal);
    MilestoneIndex->Set(rewards->MilestoneIndex);
    _econSource = rewards->EconSource;
}

void SimpleRewardsDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    Services().Actions->TryTriggerAction("hold_popups", Ref<Object>(RefTo(this)));
    _actions.On(Services().Actions, "simple_rewards_finish", this, &SimpleRewardsDataProvider::OnFinish);
}

// Updates the HUD if the player leaves without collecting the rewards, because uncollected rewards don't fly there.
void SimpleRewardsDataProvider::OnRemove() {
    if (!_isFinishing) Services().Actions->TryTriggerAction("update_hud_resources_instant");
    Services().Actions->TryTriggerAction("update_pips"); // stickers among the rewards change the city's counters
    if (Services().Reviews) Services().Reviews->ShowRateUsPopupImmediately();
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void SimpleRewardsDataProvider::OnFinish() {
    if (!std::exchange(_isFinishing, true)) DeferredClient::ForgetTask(Finish());
}

Task<> SimpleRewardsDataProvider::Finish() {
    const MetaServices services = Services(); // the dialog may be destroyed before the last reward flies
    PrizeBoxes boxes;
    for (const Ref<ModelBase>& each : ArrayModel::Elements(LootItems->Items())) {
        const auto item = each.Cast<GeneratedLootItemData>();
        if (const auto box = item->Loot.ProtoAs<Sim::Proto::ProtoPrizeBox>()) {
            boxes[box] += item->Amount->Value();
            continue;
        }
        const Ref<LootVomitData> flight = FlightToHUD(item->Loot, services.Actions);
        if (flight->TargetId.empty()) continue;
        flight->Type = FlightTypeOf(item->Loot, flight->Type);
        if (item->Loot.Type != LootType::GlobalPowerup) services.Audio->PostEvent("Play_ui_loot_vomit_level_01");
        item->LootVomitModel->Set(flight);
        co_await services.Sequencer->ScaledDelay(100);
    }
    if (!boxes.IsEmpty()) co_return co_await OpenPrizeBoxes(services, boxes, MilestoneIndex->Value(), _econSource);
    services.Actions->TryTriggerAction("simple_rewards_close");
    services.Actions->TryTriggerAction("close_store");
}

void ShowRewards(const MetaServices& services, const std::vector<GeneratedLoot>& loot, UILayerId layer,
                 std::function<void(BrackwenStackedPanel&)> prepare) {
    if (loot.empty()) return;
    const auto rewards = New<SimpleRewardsIntent>();
    rewards->Loot = loot;
    services.Panels().ActivatePanel("SimpleRewardsDialog", layer, {{&TypeOf<SimpleRewardsDataProvider>(), rewards}},
                                    StackInsertPosition::Active, std::move(prepare));
}

} // namespace Brackwen::Client
