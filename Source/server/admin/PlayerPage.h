#pragma once
// The page on which the customer support sees a player, and may make changes.
//
//     JsonObject page;
//     AddPlayerSections(page, {sim, *shared.SharedViews, shared.Time->CoordinatedNow(), true});
//     page.Set("Advanced", StateActions());
//
// PlayerEdits.h applies what comes back.
#include "game/MetaSimulation.h"
#include "game/shared/SharedValueViewResolver.h"

namespace Brackwen::Server {

// The prefix of the entries with a powerup's remaining time. Tools that send back whole pages send these, too.
inline constexpr std::string_view cRemainingTime = "RemainingTime - ";

struct PlayerPage {
    MetaSimulation& Sim;
    const SharedValueViewResolver& Views; // for the loyalty backend's documents
    DateTime Now;                         // later than the simulation's, which stopped when the player left
    bool ShowsOffers;                     // shows with each purchase the offer that it was part of
};

// Adds one section after the other: if one throws, those before it have been added.
void AddPlayerSections(JsonObject& sections, const PlayerPage& page);

JsonObject Purchases(const PlayerPage& page); // one of these sections, in PlayerPurchases.cpp

// Replaces the player's state by another one. This also works if the state can't be read.
JsonObject StateActions();

// The level that the player's XP is worth in the current content.
int32_t LevelOf(const MetaSimulation& sim);

} // namespace Brackwen::Server
