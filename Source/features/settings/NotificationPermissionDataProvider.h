#pragma once
// Asks the player for permission to send notifications before the phone does, and shows the reward for accepting.
//
//     const auto question = New<NotificationPermissionIntent>();
//     question->HeaderText = "Your chips are ready!", question->OnOk = [=] { phone->RequestPermission(); };
//     question->AcceptPushNotesReward = settings->AcceptPushNotesReward;          // null if it was already granted
//     panels->Open<NotificationPermissionDataProvider>(question, StackInsertPosition::NextInLine);
//
// If accepting brings a reward, the dialog stays open until the reward has been shown or the player closes the dialog.
#include "features/MetaDataProvider.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

struct NotificationPermissionIntent final : IntentRecord {
    std::string HeaderText, MessageText, Icon;
    std::function<void()> OnOk, OnNo;
    Ref<LootTable<ILootTableContext>> AcceptPushNotesReward;
};

class NotificationPermissionDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"NotificationPermissionDialog", UILayerId::LocalPopupLayer5};
    static void Describe(DescriptionOf<NotificationPermissionDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a NotificationPermissionIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> _headerText, _bodyText;
    Own<SpriteModel> _icon;
    Own<ArrayModel> Rewards; // ResourceModels whose cost is the amount of the reward

private:
    Ref<NotificationPermissionIntent> _question;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
