#pragma once
// Polls the server for the number of unread messages every few minutes while the player is in the lobby. New messages
// are fetched when the player opens the mailbox.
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
        std::function<void(const std::exception_ptr&)> Report; // called if polling ends because of a failure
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
    bool StopPolling();     // returns whether polling was on
    void PollImmediately(); // asks the server again without delay, if polling is on
    Task<> PollUnreadAsync(CancellationToken token);
    Task<> UpdateUnreadCount(int32_t count);

    Task<int32_t> CountUnread(); // in the mailbox and on the server; cached for two seconds
    Task<int32_t> FetchUnreadCount();
    Task<std::vector<Ref<Message>>> FetchMail();
    template<class Command> Task<> Dispatch(const Ref<Message>& message);

    const Services _services;
    Subscriber _subscriber;
    LCGRandom _random;

    Task<std::vector<Ref<Message>>> _mail; // the latest list of messages; null if it is outdated
    Task<int32_t> _unread;
    TimeSpan _unreadExpiry; // when `_unread` expires

    std::optional<CancellationTokenSource> _polling;
    bool _wasPolling = false; // whether polling was on when the game lost the focus or was paused
};

} // namespace Brackwen::Client
