#include "features/awards/ReconnectDataProvider.h"

#include "core/injection/Container.h"
#include "features/awards/AwardRows.h"
#include "game/HardCodedProtoIDs.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

void ReconnectDataProvider::Describe(DescriptionOf<ReconnectDataProvider>& type) {
    using Self = ReconnectDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ShowReconnectDialog, ShowReconnectFailedDialog, ShowRewardsDialog,
            ShowFailedToStartMatchDialog, PlayerXPLoot, AwardedItems)
}

void ReconnectDataProvider::Initialize(const Ref<IIntent>& intent) {
    PlayerXPLoot = New<AwardItemModel>(Ref<ProtoResource>(), 0, Services(), true);
    const auto reconnectIntent = intent.As<ReconnectIntent>();
    if (!reconnectIntent) return;
    const bool hasFailedToStart = reconnectIntent->FailedToStartMatch && reconnectIntent->Loot.empty();
    ShowFailedToStartMatchDialog->Set(hasFailedToStart);
    ShowRewardsDialog->Set(!hasFailedToStart);
    for (const GeneratedLoot& loot : Sim::AggregateLoot(reconnectIntent->Loot)) {
        const auto resource = loot.ProtoAs<ProtoResource>();
        const bool isResource = loot.Type == LootType::Resource && resource;
        if (!isResource && loot.Type != LootType::PlayerExperience) continue;
        const auto item = isResource ? New<AwardItemModel>(resource, 0, Services(), true) : PlayerXPLoot;
        item->Aggregate(loot.WholeAmount());
        item->UpdateDisplayQuantity(0);
        AwardedItems->Add(item);
    }
}

void ReconnectDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    _actions.On(Services().Actions, this,
                {{"try_reconnect", &ReconnectDataProvider::OnTryReconnect},
                 {"claim_held_rewards", &ReconnectDataProvider::OnClaimRewards},
                 {"close_reconnect", &ReconnectDataProvider::OnClose}});
}

void ReconnectDataProvider::OnRemove() {
    Services().Actions->TryTriggerAction("popup_done");
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void ReconnectDataProvider::OnTryReconnect() {
    ShowReconnectDialog->Set(false);
    Services().Actions->TryTriggerAction("show_strip_scene");
    Services().Actions->TryTriggerAction("drevask_strip_camera_zoom_out", CameraMoveParam{});
    if (AwardedItems->Count() > 0) {
        ShowRewardsDialog->Set(true);
        return;
    }
    Services().Actions->TryTriggerAction("enter_territory_state");
    OnClose(); // the dialog has nothing left to show
}

// Updates all counters, because the rewards were credited before the dialog opened, and may have led to a new level
// with more rewards.
void ReconnectDataProvider::OnClaimRewards() {
    Services().Audio->PostEvent("Play_ui_loot_vomit_level_00");
    int32_t chips = 0;
    for (const Ref<ModelBase>& each : *AwardedItems) {
        const auto item = each.Cast<AwardItemModel>();
        if (item->Id->Value() == HardCodedProtoIDs::Resources::Chips) chips = item->Quantity->Value();
    }
    UIActionRegistry& actions = *Services().Actions;
    actions.TryTriggerAction("increment_HUD_chips", IncrementHUDParam{TWEEN_TIME, chips});
    for (const char* counter :
         {"increment_HUD_diamonds", "increment_HUD_xp", "increment_HUD_vouchers", "increment_HUD_gold_tickets"})
        actions.TryTriggerAction(counter, IncrementHUDParam{TWEEN_TIME, {}});
    actions.TryTriggerAction("Close");
}

} // namespace Brackwen::Client
