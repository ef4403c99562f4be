#pragma once
// The dialog that opens when the player returns to the lobby after missing the end of a round. It shows the round's
// rewards, or a message that the round never started.
#include "features/MetaDataProvider.h"
#include "features/awards/AwardItemModel.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class ReconnectDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"ReconnectDialog", UILayerId::LocalPopupLayer3};
    static constexpr float TWEEN_TIME = 1.35f; // duration of the HUD counters' animation, in seconds

    static void Describe(DescriptionOf<ReconnectDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a ReconnectIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<BoolModel> ShowReconnectDialog, ShowReconnectFailedDialog;
    Own<BoolModel> ShowRewardsDialog{true}, ShowFailedToStartMatchDialog;
    Ref<AwardItemModel> PlayerXPLoot; // experience; also in AwardedItems if there is any
    Own<ArrayModel> AwardedItems;     // AwardItemModels

private:
    void OnTryReconnect();
    void OnClaimRewards();
    void OnClose() { Services().Actions->TryTriggerAction("Close"); }
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
