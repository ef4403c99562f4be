#pragma once
// What the customer support sees of a player, and may change.
//
//     JsonObject page;
//     AddPlayerSections(page, {sim, *shared.SharedViews, shared.Time->CoordinatedNow(), true});
//     page.Set("Advanced", StateActions());
//
// PlayerEdits.h applies what comes back.
#include "game/MetaSimulation.h"
#include "game/shared/SharedValueViewResolver.h"

namespace Brackwen::Server {

// Before the name of a powerup, for the time that is left of it. Tools that send back whole pages send that, too.
inline constexpr std::string_view cRemainingTime = "RemainingTime - ";

struct PlayerPage {
    MetaSimulation& Sim;
    const SharedValueViewResolver& Views; // of what the loyalty backend says
    DateTime Now;                         // later than in his simulation, which stands where he left
    bool ShowsOffers;                     // of which his purchases were part
};

// Section by section: if one fails, those before it are there.
void AddPlayerSections(JsonObject& sections, const PlayerPage& page);

JsonObject Purchases(const PlayerPage& page); // one of them, in PlayerPurchases.cpp

// To put another state in place of the player's. It works for one whose state can't be read, too.
JsonObject StateActions();

// By his experience, as the content counts it now.
int32_t LevelOf(const MetaSimulation& sim);

} // namespace Brackwen::Server
