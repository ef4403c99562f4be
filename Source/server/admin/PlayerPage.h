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

// The id prefix of the entries that display a powerup's remaining time. These entries are skipped in submitted pages,
// because some tools return the whole page.
inline constexpr std::string_view cRemainingTimePrefix = "RemainingTime - ";

struct PlayerPage {
    MetaSimulation& Sim;
    const SharedValueViewResolver& Views; // for the loyalty backend's documents
    DateTime Now;                         // the time on the server; the simulation's time stopped when the player left
    bool ShowsOffers;                     // whether each purchase is shown with its offer
};

// Adds the sections one by one. If a section throws, `sections` keeps the previous ones.
void AddPlayerSections(JsonObject& sections, const PlayerPage& page);

JsonObject Purchases(const PlayerPage& page); // the section with the purchases (PlayerPurchases.cpp)

// Returns the section with the buttons that import or reset the player's state. It is available even if the state can't
// be read.
JsonObject StateActions();

// Returns the level for the player's XP in the current content.
int32_t LevelOf(const MetaSimulation& sim);

} // namespace Brackwen::Server
