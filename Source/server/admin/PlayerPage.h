#pragma once
// The page on which customer support views and edits a player.
//
//     JsonObject page;
//     AddPlayerSections(page, {sim, *shared.SharedViews, shared.Time->CoordinatedNow(), true});
//     page.Set("Advanced", StateActions());
//
// PlayerEdits.h applies the submitted page.
#include "game/MetaSimulation.h"
#include "game/shared/SharedValueViewResolver.h"

namespace Brackwen::Server {

// The prefix of the entries with a powerup's remaining time. Tools that send back whole pages send these, too.
inline constexpr std::string_view cRemainingTime = "RemainingTime - ";

struct PlayerPage {
    MetaSimulation& Sim;
    const SharedValueViewResolver& Views; // for the loyalty backend's documents
    DateTime Now;                         // the time on the server; the simulation's time stopped when the player left
    bool ShowsOffers;                     // shows with each purchase the offer that it was part of
};

// Adds the sections one by one. If one throws, `sections` keeps those before it.
void AddPlayerSections(JsonObject& sections, const PlayerPage& page);

JsonObject Purchases(const PlayerPage& page); // one of these sections, in PlayerPurchases.cpp

// The section with the buttons that import or reset the player's state. It is also there if the state can't be read.
JsonObject StateActions();

// The level that the player's XP is worth in the current content.
int32_t LevelOf(const MetaSimulation& sim);

} // namespace Brackwen::Server
