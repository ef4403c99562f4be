#pragma once
// Fetches what the server keeps about the player's rolling offers: the progress, and the economy at each step.
//
//     co_await offers->GetRollingOfferUserAttribute();          // for active ones: at login, and when another begins
//     if (const RollingOfferUserAttribute* offer = offers->GetRollingOfferAttribute(offerId)) …
#include "game/MetaSimulation.h"
#include "game/liveevents/ScheduledEvent.h"
#include "session/MetaSessionProvider.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class RollingOfferManager final : public Object {
public:
    RollingOfferManager(Ref<MetaSessionProvider> sessions, Ref<ISimulationProvider<MetaSimulation>> player)
        : _sessions(std::move(sessions)), _player(std::move(player)) {}

    Task<> GetRollingOfferUserAttribute();

    // By the id of the offer. Null if there is none.
    const RollingOfferUserAttribute* GetRollingOfferAttribute(std::string_view eventId) const {
        return _attributes.Find(eventId);
    }
    void SetRollingOfferAttribute(RollingOfferUserAttribute attribute, const std::string& eventId) {
        _attributes[eventId] = std::move(attribute);
    }

    // The server's latest answer.
    std::optional<int32_t> SeasonCompleted;
    std::optional<bool> LastSeasonCompleted;

private:
    const Ref<MetaSessionProvider> _sessions;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    Dictionary<std::string, RollingOfferUserAttribute> _attributes;
};

// The id of the offer that comes with a live event.
std::string RollingOfferIdOf(const Sim::Meta::ScheduledEvent& event);

} // namespace Brackwen::Client
