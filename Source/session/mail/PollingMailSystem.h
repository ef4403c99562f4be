#pragma once
// Asks the server for the number of unread messages every few minutes while the player is in the lobby. New messages
// are put into the mailbox when the player opens it.
//
//     const auto mail = New<PollingMailSystem>(PollingMailSystem::Services{…});
//     services->AddInstance<IMailClient>(mail);
//     systems->Register(mail);
#include "core/random/LCGRandom.h"
#include "game/MetaSimulation.h"
#include "runtime/tasks/Cancellation.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/frame/CommandDispatcher.h"
#include "session/AppStateChangedEvent.h"
#include "session/SharedValueFetcher.h"
#include "session/mail/IMailClient.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

struct NavStateTransitionEvent;

class PollingMailSystem final : public Object, public IMailClient, public DeferredClient::IClientSystem {
public:
    static constexpr std::string_view LogChannel = "PollingMailSystem";

    struct Services {
        Ref<IClock> Clock;
        Ref<ISimulationProvider<MetaSimulation>> Player;
        Ref<SharedValueFetcher> SharedValues;
        Ref<DeferredClient::CommandDispatcher> Commands;
        std::function<void(const std::exception_ptr&)> Report; // called with a failure that ends the polling
    };
    explicit PollingMailSystem(Services services)
        : _services(std::move(services)), _random(_services.Clock->UtcNow().Ticks()) {}

    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool) override { StopPolling(); }

    Task<std::vector<Ref<Message>>> GetMailAsync() override;
    Task<int32_t> GetUnreadCountAsync() override;
    Task<> MarkReadAsync(Ref<Message> message) override;
    Task<> ClaimAttachmentsAsync(Ref<Message> message) override;
    Task<> DeleteAsync(Ref<Message> message) override;

private:
    void OnTransition(const NavStateTransitionEvent& event);
    void OnAppStateChanged(const AppStateChangedEvent& event);
    void StartPolling();
    bool StopPolling(); // returns whether it was polling
    void PollAnew();    // asks the server immediately, if polling is on
    Task<> PollUnreadAsync(CancellationToken token);
    Task<> TellUnread(int32_t count);

    Task<int32_t> CountUnread(); // here and at the server, which isn't asked again for two seconds
    Task<int32_t> AskForCount();
    Task<std::vector<Ref<Message>>> FetchMail();
    template<class Command> Task<> Dispatch(const Ref<Message>& message);

    const Services _services;
    Subscriber _subscriber;
    LCGRandom _random;

    Task<std::vector<Ref<Message>>> _mail; // the latest list; null once it is outdated
    Task<int32_t> _unread;
    TimeSpan _unreadUntil; // when that count becomes outdated

    std::optional<CancellationTokenSource> _polling;
    bool _wasPolling = false; // whether polling was on when the game lost the focus or was paused
};

} // namespace Brackwen::Client
