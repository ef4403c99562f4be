#pragma once
// Asks the player which game to keep after signing in to an account that already has a different one.
//
//     const auto conflict = New<AccountConflictIntent>();
//     conflict->ConflictData = accounts;                         // the parameter of "qzauth_profile_conflict"
//     panels->ActivatePanel("AccountConflictDialog", UILayerId::LocalPopupLayer6,
//                           {{&TypeOf<AccountConflictDataProvider>(), conflict}});
//
// Tapping a row triggers "login_with_selected_profile" with that row. The button triggers "confirm_auth_profile". The
// first row is selected when the dialog opens. "close_auth_conflict_resolution" changes neither game, and signs the
// player out of the social network.
#include "features/MetaDataProvider.h"
#include "runtime/json/JsonValue.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

struct AccountConflictIntent final : IntentRecord {
    JsonArray ConflictData;
    int64_t Selected = 0; // id of the selected game, kept while another dialog replaces this one
};

class PlayerAccountDataModel final : public NamedModelCollection {
public:
    PlayerAccountDataModel(const JsonValue& account, const MetaServices& services);
    static void Describe(DescriptionOf<PlayerAccountDataModel>& type);

    const int64_t Qzid;

    Own<IntModel> _chipBalance, _diamondBalance, _lpBalance;
    Own<SpriteModel> _chipIcon, _diamondIcon, _lpIcon;
    Own<StringModel> _DeviceLabel;
    Own<BoolModel> _isCloudAccount; // whether this isn't the device's current account
    Own<BoundedNumberModel> _xp{0, 1, 0};
    Own<IntModel> _level;
    Ref<DateTimeModel> _lastPlayed;
    Own<BoolModel> _hasTimeStamp;
    Own<BoolModel> Selected;
};

class AccountConflictDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<AccountConflictDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects an AccountConflictIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<ArrayModel> AccountList; // PlayerAccountDataModels

private:
    void Select(const Ref<PlayerAccountDataModel>& account);
    void OnConfirm();

    Ref<AccountConflictIntent> _conflict;
    Ref<PlayerAccountDataModel> _selected;
    bool _hasChosen = false;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
