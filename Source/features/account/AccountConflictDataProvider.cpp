#include "features/account/AccountConflictDataProvider.h"

#include "core/helpers/UntypedData.h"
#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/hud/PlayerLevels.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/Player.h"
#include "runtime/text/TimeText.h"
#include "screens/frame/TaskExtensions.h"
#include "session/accounts/QzManualAuthService.h"

namespace Brackwen::Client {

namespace Resources = HardCodedProtoIDs::Resources;

QZ_SCREEN_DATA(PlayerAccountDataModel, NamedModelCollection, _chipBalance, _diamondBalance, _lpBalance, _chipIcon,
               _diamondIcon, _lpIcon, _DeviceLabel, _isCloudAccount, _xp, _level, _lastPlayed, _hasTimeStamp, Selected)

PlayerAccountDataModel::PlayerAccountDataModel(const JsonValue& account, const MetaServices& services)
    : Qzid(GetAndConvert<int64_t>(account.As<JsonObject>(), "qzid")) {
    const auto& fields = account.As<JsonObject>();
    const auto number = [&](const char* key) { return GetAndConvert<int32_t>(fields, key); };
    const auto icon = [&](int32_t id) { return services.Content<ProtoResource>(id)->Icon; };
    _chipBalance->Set(number("chips"));
    _diamondBalance->Set(number("diamonds"));
    _lpBalance->Set(number("lp"));
    _chipIcon->Set(icon(Resources::Chips));
    _diamondIcon->Set(icon(Resources::Diamonds));
    _lpIcon->Set(icon(Resources::LP));

    _isCloudAccount->Set(Qzid != services.Player->Player()->QzID());
    _DeviceLabel->Set(_isCloudAccount->Value() ? Translated("Cloud") : Translated("DEVICE"));
    _level->Set(number("level"));
    const LevelSpan level = LevelSpan::Of(*services.Player->Player()->Proto(), _level->Value());
    _xp->Min->SetUntyped(level.length > 0 ? level.start : 0);
    _xp->Max->SetUntyped(level.length > 0 ? level.start + level.length : 1);
    _xp->Current->SetUntyped(number("xp"));

    const auto lastPlayed = GetAndConvert<std::string>(fields, "lastPlayed");
    const std::optional<DateTime> time = TryParse<DateTime>(lastPlayed);
    if (!time)
        QzLogger::LogError("AccountConflictDataProvider", "Failed to parse the timestamp of the player data: {0}",
                           lastPlayed);
    _hasTimeStamp->Set(time.has_value());
    _lastPlayed = New<DateTimeModel>(time.value_or(services.Clock->UtcNow()), services.Resolver, services.Time, true);
}

QZ_SCREEN_DATA(AccountConflictDataProvider, MetaDataProvider, AccountList)

void AccountConflictDataProvider::Initialize(const Ref<IIntent>& intent) {
    _conflict = intent.As<AccountConflictIntent>();
    if (!_conflict) return;
    for (const JsonValue& account : _conflict->ConflictData) {
        const auto row = New<PlayerAccountDataModel>(account, Services());
        AccountList->Add(row);
        if (!_selected || row->Qzid == _conflict->Selected) Select(row);
    }
}

void AccountConflictDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = AccountConflictDataProvider;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    _actions.On(actions, "login_with_selected_profile", this,
                [](Self& self, const Value& row) { self.Select(ModelParam<PlayerAccountDataModel>(row)); });
    _actions.On(actions, "confirm_auth_profile", this, &Self::OnConfirm);
    _actions.On(actions, "failed_to_login", this,
                [](Self& self) { self.Services().Actions->TryTriggerAction("close_auth_conflict_resolution"); });
    // Players who close the dialog without choosing are signed out, because they may have used the wrong account.
    _actions.On(actions, "close_auth_conflict_resolution", this, [](Self& self) {
        self.AccountList->ClearWithoutDisposing();
        if (!self._hasChosen) self._container.Lock()->Resolve<FacebookSDKManager>()->Logout();
    });
}

void AccountConflictDataProvider::OnRemove() {
    if (_selected) _conflict->Selected = _selected->Qzid;
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void AccountConflictDataProvider::Select(const Ref<PlayerAccountDataModel>& account) {
    if (!account) return;
    if (_selected) _selected->Selected->Set(false);
    _selected = account;
    _selected->Selected->Set(true);
}

// Keeps the selected game and discards the other one.
void AccountConflictDataProvider::OnConfirm() {
    if (!_selected) return;
    const Ref<Container> services = _container.Lock();
    const int64_t chosen = _selected->Qzid;
    _hasChosen = true;
    for (const char* action : {"close_auth_conflict_resolution", "Close"}) Services().Actions->TryTriggerAction(action);
    DeferredClient::ForgetTask(services->Resolve<QzManualAuthService>()->MergeAuthToCloud(chosen));
}

} // namespace Brackwen::Client
