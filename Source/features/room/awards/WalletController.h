#pragma once
// The wallet that takes in what a round has brought. Its timeline calls "Signal_WalletFinish", which leads on to the
// rewards.
//
//     {"type": "WalletController", "_animationRoot": "Wallet", "_walletDirector": ":TimelinePlayer"}
#include "engine/animation/TimelinePlayer.h"
#include "screens/EngineNames.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

class WalletController final : public Component {
public:
    static void Describe(DescriptionOf<WalletController>& type);
    Handle<SceneObject> _animationRoot;
    Handle<TimelinePlayer> _walletDirector;

    void HideWallet();
    void Signal_WalletFinish();

    void Created() override;
    void Destroyed() override;

private:
    void OnTrigger(const std::string&, const Value&);
    void OnSkip(const std::string&, const Value&);
    void OnHide(const std::string&, const Value&) { HideWallet(); }
    void OnStopped(const Ref<TimelinePlayer>&) { Signal_WalletFinish(); }

    Ref<IUIActionRegistry> _actionRegistry;
    bool _isWaitedFor = false; // someone waits for its end
};

} // namespace Brackwen::Client
