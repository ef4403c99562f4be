#pragma once
// The wallet that takes in what a round has brought. Its timeline calls "Signal_WalletFinish", which leads on to the
// rewards.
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
    void OnTrigger();
    void OnSkip();
    void OnHide() { HideWallet(); }
    void OnStopped(const Ref<TimelinePlayer>&) { Signal_WalletFinish(); }

    Ref<UIActionRegistry> _actionRegistry;
    bool _isWaitedFor = false; // someone waits for its end
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
