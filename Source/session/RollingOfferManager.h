#pragma once
// Keeps the player's progress in rolling offers, and the economy modifiers (EconEQ) at each step.
//
//     co_await offers->GetRollingOfferUserAttribute();      // fetches active offers; call at login and when one begins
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

    // Returns null if the offer isn't known. `offerId` is a result of RollingOfferIdOf().
    const RollingOfferUserAttribute* GetRollingOfferAttribute(std::string_view offerId) const {
        return _attributes.Find(offerId);
    }
    void SetRollingOfferAttribute(RollingOfferUserAttribute attribute, const std::string& offerId) {
        _attributes[offerId] = std::move(attribute);
    }

    // Values from the server's latest response, regardless of which offer it was about.
    std::optional<int32_t> SeasonCompleted;
    std::optional<bool> LastSeasonCompleted;

private:
    const Ref<MetaSessionProvider> _sessions;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    Dictionary<std::string, RollingOfferUserAttribute> _attributes;
};

// Returns the id of the rolling offer that belongs to a live event.
std::string RollingOfferIdOf(const Sim::Meta::ScheduledEvent& event);

} // namespace Brackwen::Client
