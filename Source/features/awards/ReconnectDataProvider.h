#pragma once
// The rewards of a round that the player didn't see to its end, shown when the player is back in the lobby. Or
// the message that the round never began.
#include "features/MetaDataProvider.h"
#include "features/awards/AwardItemModel.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class ReconnectDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"ReconnectDialog", UILayerId::LocalPopupLayer3};
    static constexpr float TWEEN_TIME = 1.35f; // seconds, for the counters of the HUD

    static void Describe(DescriptionOf<ReconnectDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a ReconnectIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<BoolModel> ShowReconnectDialog, ShowReconnectFailedDialog;
    Own<BoolModel> ShowRewardsDialog{true}, ShowFailedToStartMatchDialog;
    Ref<AwardItemModel> PlayerXPLoot; // the experience, which is one of the items if there is any
    Own<ArrayModel> AwardedItems;     // AwardItemModels

private:
    void OnTryReconnect();
    void OnClaimRewards();
    void OnClose() { Services().Actions->TryTriggerAction("Close"); }
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
