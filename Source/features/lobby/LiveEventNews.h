#pragma once
// Announces new mail and the start and end of live events, club league events and boosts to players in the lobby. It
// shows notices (ToasterManager.h) and plays sounds that the events provide.
//
//     const auto news = New<LiveEventNews>(services);      // starts listening
//     news->AnnounceMissedEvents();
//     news->PlayCue("event_room_hub");                     // if a running event has a sound for this cue
#include "core/events/Subscriber.h"
#include "features/MetaServices.h"
#include "features/lobby/LobbyServices.h"
#include "game/liveevents/ProtoToaster.h"
#include "runtime/collections/HashSet.h"
#include "screens/binding/BinderServices.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Sim::Meta {
class LeagueEvent;
class ScheduledEvent;
} // namespace Brackwen::Sim::Meta
namespace Brackwen::Sim::Proto {
class ProtoGlobalPowerup;
}

namespace Brackwen::Client {

class LiveEventNews final : public Object {
public:
    explicit LiveEventNews(const Ref<Container>& container);

    void AnnounceMissedEvents();
    void StopListening() { _subscriber.UnsubscribeAll(); }
    bool PlayCue(const std::string& cue); // returns whether a running event's sound was played

private:
    using Toaster = Ref<ProtoToaster>; // if null, nothing is shown

    void Listen();
    void AnnounceEvents();
    void AnnounceOnce(const Toaster& toaster, const Ref<Sim::Meta::ScheduledEvent>& event);
    Task<> AnnounceLeagueEvents();
    Task<> AnnounceLeagueEvent(Ref<Sim::Meta::LeagueEvent> event);
    void LoadSounds() const;
    void Queue(const Toaster& toaster, const Ref<Object>& key) const;
    void QueueBoost(int32_t toasterId, const Ref<ProtoGlobalPowerup>& boost,
                    std::function<void()> onClick = nullptr) const;

    const MetaServices _services;
    const Ref<ToasterManager> _toasts;
    const Ref<IClubs> _clubs;              // may be null
    const Ref<IDeepLinks> _links;          // may be null
    HashSet<std::string> _playedCues;      // once-per-session cues that have already been played
    HashSet<std::string> _announcedEvents; // events whose start or end has been announced
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
