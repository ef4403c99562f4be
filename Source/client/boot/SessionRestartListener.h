#pragma once
// Shows a message with a restart button when the server requests a new session. If the player has already pressed
// "Play", the message is delayed until the awards of the round have been shown.
//
//     systems->Register(New<SessionRestartListener>(services));
//     PublishGlobal(presentation, SessionResetRequestEvent{});
#include "content/Names.h"
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/SessionEvents.h"

namespace Brackwen::Client {

class SessionRestartListener final : public Object, public DeferredClient::IClientSystem {
public:
    explicit SessionRestartListener(const Ref<Container>& services) : _services(services) {}

    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool willRestart) override;

private:
    enum class ResetState { Normal, Requested, Notified };

    void OnResetRequestEvent(const SessionResetRequestEvent&);
    Task<> NotifyUnlessInRound();
    void OnRoundOver();
    void TryNotifyAndReset();

    const WeakRef<Container> _services;
    Subscriber _subscriber;
    ActionSubscriber _actions;
    ResetState _resetState = ResetState::Normal;
    bool _isInRound = false;
};

} // namespace Brackwen::Client
