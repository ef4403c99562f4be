#include "session/mail/PollingMailSystem.h"

#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/mail/MailCommands.h"
#include "game/mail/MailEvents.h"
#include "game/mail/Mailbox.h"
#include "runtime/tasks/Delay.h"
#include "runtime/types/Describe.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/navigation/NavState.h"

#include <algorithm>

namespace Brackwen::Client {

using Sim::ClientEventDomains::Presentation;

static constexpr const char* cLobby = "enter_metagame";
static constexpr TimeSpan cMinPollInterval = TimeSpan::FromMinutes(3);
static constexpr TimeSpan cMaxPollInterval = TimeSpan::FromMinutes(5);
static constexpr TimeSpan cCacheGoodForTime = TimeSpan::FromSeconds(2);

QZ_RECORD(UnreadMailEvent, NumUnreadMessages, NewUnreadMessages)

void PollingMailSystem::Initialize() {
    _subscriber.SubscribeGlobal(Presentation(), {this, &PollingMailSystem::OnTransition});
    _subscriber.SubscribeGlobal(Presentation(), {this, &PollingMailSystem::OnAppStateChanged});
    _subscriber.SubscribeGlobal(Presentation(), [this](const MailDeletedEvent&) { _mail = {}; });
    _subscriber.SubscribeGlobal(Presentation(), [this](const SystemMailMessageReceivedEvent&) {
        _mail = {};
        PollImmediately(); // notifies the player of the new message immediately
    });
}

void PollingMailSystem::OnTransition(const NavStateTransitionEvent& event) {
    if (event.Transition == cLobby) {
        StartPolling();
    } else if (event.PreviousTransition == cLobby) {
        StopPolling();
        _wasPolling = false; // otherwise, polling would begin again with the focus
    }
}

void PollingMailSystem::OnAppStateChanged(const AppStateChangedEvent& event) {
    using enum AppStateChange;
    QzLogger::LogNormal(LogChannel, "OnAppStateChanged: {0}", event.StateChange);
    if (event.StateChange == LostFocus || event.StateChange == Paused) {
        _wasPolling |= StopPolling(); // LostFocus and Paused may both occur, one after the other
    } else if ((event.StateChange == GainedFocus || event.StateChange == Unpaused) && _wasPolling) {
        _wasPolling = false;
        StartPolling();
    }
}

void PollingMailSystem::StartPolling() {
    if (_polling || !_services.Player->Sim()) return;
    _polling.emplace();
    DeferredClient::ForgetTask(PollUnreadAsync(_polling->GetToken()));
}

bool PollingMailSystem::StopPolling() {
    if (!_polling) return false;
    _polling->Cancel();
    _polling.reset();
    return true;
}

void PollingMailSystem::PollImmediately() {
    _unread = {};
    if (StopPolling()) StartPolling();
}

Task<> PollingMailSystem::PollUnreadAsync(CancellationToken token) {
    while (!token.IsCancellationRequested()) {
        const Task<int32_t> count = CountUnread();
        co_await count.End();
        // Failure() is called before the check below, because it also marks the failure as handled.
        const std::exception_ptr failure = count.Failure();
        if (token.IsCancellationRequested()) co_return;
        try {
            if (failure)
                QzLogger::LogError(LogChannel, "Non-Fatal exception while polling mail: {0}", MessageOf(failure));
            else
                co_await UpdateUnreadCount(count.Result());
        } catch (...) {
            _services.Report(std::current_exception());
            co_return;
        }
        const TimeSpan range = cMaxPollInterval - cMinPollInterval;
        co_await Delay(*_services.Clock,
                       cMinPollInterval + TimeSpan::FromSeconds(range.TotalSeconds() * _random.Double()), token);
    }
}

Task<> PollingMailSystem::UpdateUnreadCount(int32_t count) {
    const int32_t before = _services.Player->Sim()->UnreadMailCount;
    if (count == before) co_return;
    _mail = {};
    // The simulation is updated first, because the event's handlers read the count from it.
    co_await _services.Commands->DispatchAsync(New<UpdateUnreadMailCountCmd>(count));
    PublishGlobal(Presentation(), UnreadMailEvent{count, before < count});
}

Task<int32_t> PollingMailSystem::CountUnread() {
    const bool isRunning = _unread && !_unread.HasEnded();
    const bool isFresh = _unread && _unread.HasSucceeded() && _services.Clock->Elapsed() < _unreadExpiry;
    if (!isRunning && !isFresh) _unread = FetchUnreadCount();
    return _unread;
}

Task<int32_t> PollingMailSystem::FetchUnreadCount() {
    const std::string box = _services.Player->Sim()->Mailbox().Box().GlobalName;
    const auto onServer = co_await _services.SharedValues->FetchViewAsync<UnmarkedMessageBoxSizeSharedView>(
        New<UnmarkedMessageBoxSizeFetchRequest>(box), FetchOption::RetrieveValuesOnly);
    _unreadExpiry = _services.Clock->Elapsed() + cCacheGoodForTime;
    const std::vector<Ref<Message>> inMailbox = _services.Player->Sim()->Mailbox().Messages();
    const auto isUnread = [](const Ref<Message>& message) { return !message->HasBeenRead(); };
    co_return onServer->UnreadCount + static_cast<int32_t>(std::ranges::count_if(inMailbox, isUnread));
}

Task<std::vector<Ref<Message>>> PollingMailSystem::GetMailAsync() {
    const Task<std::vector<Ref<Message>>> latest = _mail;
    if (latest && !latest.HasEnded()) return latest;
    if (!latest || !latest.HasSucceeded()) return _mail = FetchMail();
    PollImmediately(); // publishes an UnreadMailEvent if there is newer mail
    return latest;
}

Task<std::vector<Ref<Message>>> PollingMailSystem::FetchMail() {
    if (co_await CountUnread() > 0) co_await _services.Commands->DispatchAsync(New<FetchAndIngestExternalMailCmd>());
    co_return _services.Player->Sim()->Mailbox().Messages();
}

Task<int32_t> PollingMailSystem::GetUnreadCountAsync() {
    return CompletedTask(_services.Player->Sim()->UnreadMailCount);
}

template<class Command> Task<> PollingMailSystem::Dispatch(const Ref<Message>& message) {
    return _services.Commands->DispatchAsync(New<Command>(message->ID()));
}
Task<> PollingMailSystem::MarkReadAsync(Ref<Message> message) { return Dispatch<MarkMailReadCmd>(message); }
Task<> PollingMailSystem::ClaimAttachmentsAsync(Ref<Message> message) { return Dispatch<ClaimMailCmd>(message); }
Task<> PollingMailSystem::DeleteAsync(Ref<Message> message) { return Dispatch<DeleteMailCmd>(message); }

} // namespace Brackwen::Client
