#pragma once
// What a round has brought that the player didn't see to its end: he gets it when he is back in the lobby. Or the round
// that never began.
#include "features/MetaDataProvider.h"
#include "features/awards/AwardItemModel.h"
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

class ReconnectDataProvider final : public MetaDataProvider, public IBackHandler {
public:
    static constexpr float TWEEN_TIME = 1.35f; // seconds, for the counters of the HUD

    static void Describe(DescriptionOf<ReconnectDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a ReconnectIntent
    void OnAdd() override;
    void OnRemove() override;
    void OnBackButtonPressed() override { Services().Actions->TriggerAction("claim_held_rewards"); }

    Own<BoolModel> ShowReconnectDialog, ShowReconnectFailedDialog;
    Own<BoolModel> ShowRewardsDialog{true}, ShowFailedToStartMatchDialog;
    Own<ArrayModel> AwardedItems; // of AwardItemModels

private:
    using Handler = void (ReconnectDataProvider::*)(const std::string& actionName, const Value& param);
    static const std::pair<const char*, Handler> cActions[];

    void OnTryReconnect(const std::string&, const Value&);
    void OnClaimRewards(const std::string&, const Value&);
    void OnClose(const std::string&, const Value&) { Services().Actions->TryTriggerAction("Close"); }
};

} // namespace Brackwen::Client
