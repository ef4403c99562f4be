#pragma once
// Tells the player in the lobby when something begins or ends: live events, events of the player's club league, and
// boosts. It does so by notices (ToasterManager.h), and by sounds that events bring along.
//
//     const auto news = New<LiveEventNews>(services);      // listens from now on
//     news->TellWhatWasMissed();
//     news->PlayCue("event_room_hub");                     // if a running event has a sound for it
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

    void TellWhatWasMissed();
    void End() { _subscriber.UnsubscribeAll(); }
    bool PlayCue(const std::string& cue); // false if no running event has a sound for it, or it was heard already

private:
    using Toaster = Ref<ProtoToaster>; // if null, nothing is shown

    void Listen();
    void TellOfEvents();
    void TellOnce(const Toaster& toaster, const Ref<Sim::Meta::ScheduledEvent>& event);
    Task<> TellOfLeague();
    Task<> TellOf(Ref<Sim::Meta::LeagueEvent> event);
    void LoadSounds() const;
    void Queue(const Toaster& toaster, const Ref<Object>& key) const;
    void QueueBoost(int32_t toasterId, const Ref<ProtoGlobalPowerup>& boost,
                    std::function<void()> onClick = nullptr) const;

    const MetaServices _services;
    const Ref<ToasterManager> _toasts;
    const Ref<IClubs> _clubs; // this one and the next may be null
    const Ref<IDeepLinks> _links;
    HashSet<std::string> _playedCues; // the once-a-session cues that were played already
    HashSet<std::string> _toldEvents; // events whose start or end was announced
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
