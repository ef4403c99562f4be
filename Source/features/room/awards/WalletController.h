#pragma once
// Controls the wallet that collects the player's chips after a round. The wallet's timeline calls "Signal_WalletFinish"
// at its end. Then the AwardsDialog continues with the rewards.
//
//     {"type": "WalletController", "_animationRoot": "Wallet", "_walletDirector": ":TimelinePlayer"}
#include "engine/animation/TimelinePlayer.h"
#include "screens/EngineNames.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class WalletController final : public Component {
public:
    static void Describe(DescriptionOf<WalletController>& type);
    Handle<SceneObject> _animationRoot;
    Handle<TimelinePlayer> _walletDirector;

    void HideWallet();
    void Signal_WalletFinish();

    void Created() override;

private:
    void OnPlayWallet();
    void OnSkip();
    void OnHide() { HideWallet(); }
    void OnStopped(const Ref<TimelinePlayer>&) { Signal_WalletFinish(); }

    Ref<UIActionRegistry> _actionRegistry;
    bool _isWaitedFor = false; // whether the AwardsDialog is waiting for "signal_wallet_finish"
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
