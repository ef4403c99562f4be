#include "features/lobby/LiveEventNews.h"

#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/clubs/Guild.h"
#include "game/leagues/LeagueCommands.h"
#include "game/leagues/LeagueEvent.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "game/liveevents/EventCommands.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/mail/MailEvents.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/telemetry/DebugEvent.h"
#include "screens/frame/TaskExtensions.h"
#include "session/mail/IMailClient.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;
using DeferredClient::ForgetTask;

LiveEventNews::LiveEventNews(const Ref<Container>& container)
    : _services(*container), _toasts(container->Resolve<ToasterManager>()), _clubs(container->TryResolve<IClubs>()),
      _links(container->TryResolve<IDeepLinks>()) {
    Listen();
}

void LiveEventNews::AnnounceMissedEvents() {
    AnnounceEvents();
    ForgetTask(AnnounceLeagueEvents());
    LoadSounds();
}

void LiveEventNews::Listen() {
    const auto on = [&](const auto& handler) {
        _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, handler});
    };
    on([](LiveEventNews& self, const ScheduledEventStartedEvent&) {
        self.LoadSounds();
        self.AnnounceEvents();
        ForgetTask(self.AnnounceLeagueEvents());
    });
    on([](LiveEventNews& self, const ScheduledEventEndedEvent&) {
        self.AnnounceEvents();
        ForgetTask(self.AnnounceLeagueEvents());
    });
    on([](LiveEventNews& self, const LeagueEventEndedEvent&) { ForgetTask(self.AnnounceLeagueEvents()); });
    const auto mail = _services.Resolver->GetOrDefaultByID<ProtoToaster>(NewMailToaster);
    on([mail](LiveEventNews& self, const UnreadMailEvent& event) {
        if (event.NewUnreadMessages) self.Queue(mail, mail);
    });
    // The player has found the letters before the notice was shown.
    on([mail](LiveEventNews& self, const MailReadEvent&) { self._toasts->Drop(mail); });
    on([mail](LiveEventNews& self, const MailDeletedEvent&) { self._toasts->Drop(mail); });
    on([](LiveEventNews& self, const GlobalPowerupActivatedEvent& event) {
        self.QueueBoost(event.IsExtension ? GlobalPowerupExtendedToaster : GlobalPowerupActivatedToaster,
                        event.Powerup);
    });
    on([](LiveEventNews& self, const GlobalPowerupDeactivatedEvent& event) {
        if (!event.TimeExpired) return;
        self.QueueBoost(GlobalPowerupExpiredToaster, event.Powerup, [actions = self._services.Actions] {
            actions->TryTriggerAction("enter_store_state", std::string("powerups"));
        });
        self._services.Actions->TryTriggerAction("powerup_expired");
    });
}

void LiveEventNews::Queue(const Toaster& toaster, const Ref<Object>& key) const {
    if (!toaster) return;
    std::function<void()> onClick;
    if (_links && !toaster->DeepLinkURI.empty())
        onClick = [links = _links, uri = toaster->DeepLinkURI] { links->OpenLink(uri, {}); };
    _toasts->QueueToaster({.title = TextOf(toaster->TitleText()),
                           .message = TextOf(toaster->MessageText()),
                           .iconName = toaster->IconImage,
                           .backingName = toaster->BackingImage,
                           .key = key,
                           .onClick = std::move(onClick)});
}

void LiveEventNews::QueueBoost(int32_t toasterId, const Ref<ProtoGlobalPowerup>& boost,
                               std::function<void()> onClick) const {
    const auto toaster = _services.Resolver->GetOrDefaultByID<ProtoToaster>(toasterId);
    if (!toaster || !boost) return;
    _toasts->QueueToaster({.title = TextOf(boost->Name),
                           .message = TextOf(toaster->MessageText()),
                           .iconName = boost->Icon,
                           .backingName = toaster->BackingImage,
                           .key = boost,
                           .onClick = std::move(onClick)});
}

// The scheduler keeps started and ended events until the client reports them as seen. Events that started and ended
// while the player was away aren't announced, nor is the end of an event that is running again.
void LiveEventNews::AnnounceEvents() {
    MetaSimulation& player = *_services.Player;
    const EventScheduler& scheduler = *player.EventScheduler();
    const auto& started = scheduler.UnseenActivatedEvents();
    for (const Ref<ScheduledEvent>& event : scheduler.UnseenDeactivatedEvents())
        if (const auto proto = event->Proto();
            proto && !std::ranges::count(started, event) && !scheduler.IsEventActive(proto))
            AnnounceOnce(proto->EventEndToaster.Proto(), event);
    for (const Ref<ScheduledEvent>& event : started) {
        const auto proto = event->Proto();
        if (!proto || !event->IsActive()) continue;
        AnnounceOnce(proto->EventStartToaster.Proto(), event);
        if (event->IsBonusRoundEvent())
            player.Publish(
                Sim::DebugEvent{Format("Bonus Round Event Active :: DailyCard {0} :: ChipSpent {1} :: Segment {2}",
                                       player.DailyCard, player.ChipSpent, proto->Segment)});
    }
    if (!scheduler.UnseenDeactivatedEvents().empty()) _services.Commands->Dispatch(New<SeenScheduledEventsEndCmd>());
    if (!started.empty()) _services.Commands->Dispatch(New<SeenScheduledEventsStartCmd>());
}

// If several events start at the same time, AnnounceEvents runs once for each of them before any is reported as seen.
// `_announcedEvents` prevents repeated announcements. It also contains the start of each run, because all runs of an
// event that is started by a trigger have the same id. Events with the same toaster share one notice, because the
// toaster is the notice's key.
void LiveEventNews::AnnounceOnce(const Toaster& toaster, const Ref<ScheduledEvent>& event) {
    if (toaster &&
        _announcedEvents.Add(Format("{0} {1} {2}", event->EventId(), event->StartTime(), toaster->ProtoID())))
        Queue(toaster, toaster);
}

Task<> LiveEventNews::AnnounceLeagueEvents() {
    if (_clubs && _services.Player->Guild()->IsGroupIdSet()) co_await _clubs->SyncLeagueEvents();
    std::vector<Ref<LeagueEvent>> events; // a copy, because commands may change the player's list
    for (const auto& [id, event] : _services.Player->Leagues()->Events()) events.push_back(event);
    for (const Ref<LeagueEvent>& event : events) co_await AnnounceLeagueEvent(event);
}

// The end is only announced to players who have seen the start.
Task<> LiveEventNews::AnnounceLeagueEvent(Ref<LeagueEvent> event) {
    const auto announce = [&](const auto& toaster) {
        if (_services.Player->Guild()->PlayerIsMember()) Queue(toaster.Proto(), event);
    };
    if (event->IsActive && !event->SeenStart) {
        co_await _services.Commands->CheckAndDispatchAsync(New<SeenStartLeagueEventCmd>(event));
        if (const auto proto = event->Proto(); proto && !event->InCooldown()) announce(proto->StartToaster);
    } else if ((!event->IsActive || event->InCooldown()) && !event->HasSeenEnd()) {
        co_await _services.Commands->CheckAndDispatchAsync(New<SeenEndLeagueEventCmd>(event));
        _services.Actions->TryTriggerAction("meta_game_force_reload_hud_events"); // removes the event from the carousel
        if (const auto proto = event->Proto(); proto && event->SeenStart) announce(proto->EndToaster);
    }
}

// Sounds.

static std::vector<Ref<ProtoEventHUDData::AudioData>> SoundsOfEvents(const MetaSimulation& sim) {
    std::vector<Ref<ProtoEventHUDData::AudioData>> sounds;
    for (const auto& event : sim.EventScheduler()->GetActiveEventProtos())
        if (event && event->HUDData && event->HUDData->EventAudioData) sounds.push_back(event->HUDData->EventAudioData);
    return sounds;
}

void LiveEventNews::LoadSounds() const {
    for (const auto& sounds : SoundsOfEvents(*_services.Player))
        for (const std::string& bank : sounds->AdditionalSoundbanks) _services.Audio->LoadBankAsync(bank);
}

bool LiveEventNews::PlayCue(const std::string& cue) {
    bool isPlayed = false;
    for (const auto& sounds : SoundsOfEvents(*_services.Player)) {
        const auto* sound = sounds->AudioCues.Find(cue);
        if (!sound) continue;
        if ((*sound)->Frequency == AudioCueFrequency::OncePerSession && !_playedCues.Add(cue)) break;
        _services.Audio->PostEvent((*sound)->AudioName);
        isPlayed = true;
    }
    return isPlayed;
}

} // namespace Brackwen::Client
