#include "features/settings/NotificationPermissionDataProvider.h"

#include "features/hud/ResourceModel.h"
#include "game/loot/LootPreview.h"
#include "game/resources/ResourceInventory.h"

namespace Brackwen::Client {

void NotificationPermissionDataProvider::Describe(DescriptionOf<NotificationPermissionDataProvider>& type) {
    using Self = NotificationPermissionDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _headerText, _bodyText, _icon, Rewards)
}

void NotificationPermissionDataProvider::Initialize(const Ref<IIntent>& intent) {
    _question = intent.As<NotificationPermissionIntent>();
    if (!_question) return;
    _headerText->Set(_question->HeaderText);
    _bodyText->Set(_question->MessageText);
    _icon->Set(_question->Icon);
    if (!_question->AcceptPushNotesReward) return;
    const auto context = New<LootMetaSimContext>(Services().Player);
    for (const Sim::PotentialLoot& loot : Sim::PreviewLoot(*_question->AcceptPushNotesReward, context)) {
        const auto resource = Services().Player->Resources()->Find(loot.ProtoID);
        const auto reward = New<ResourceModel>(_container.Lock(), resource, loot.LowerRange);
        reward->Icon->Set(loot.ImageResourceId); // needed for rewards that aren't resources
        Rewards->Add(reward);
    }
}

void NotificationPermissionDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = NotificationPermissionDataProvider;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    _actions.On(actions, "notification_permission_ok", this, [](Self& self) {
        const MetaServices services = self.Services();
        const bool bringsReward = !services.Player->HasClaimedNotificationPermissionReward && self.Rewards->Count() > 0;
        if (self._question && self._question->OnOk) self._question->OnOk();
        services.ReportTap("NotificationPermissionDialog", "NotificationsAccepted");
        if (!bringsReward) services.Actions->TryTriggerAction("close_notification_permission");
    });
    _actions.On(actions, "notification_permission_no", this, [](Self& self) {
        const MetaServices services = self.Services();
        if (self._question && self._question->OnNo) self._question->OnNo();
        services.ReportTap("NotificationPermissionDialog", "NotificationsDeclined");
    });
}

void NotificationPermissionDataProvider::OnRemove() {
    Services().Actions->TryTriggerAction("popup_done");
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

} // namespace Brackwen::Client
