#pragma once
// Registers the types of this layer that content, stored data and messages refer to by name.
//
//     RegisterMetaTypes();               // once, during startup
//
// Every program that compiles or loads content, or works with players' states, must call RegisterMetaTypes(). Each
// folder registers its own content classes and commands, for example in powerups/PowerupTypes.cpp. Some folders declare
// their functions in their own headers, such as clubs/ClubTypes.h.

namespace Brackwen::Sim {

// Registers the types of this layer and of lower layers by name. Content classes are registered in the library
// "BrackwenSim".
void RegisterMetaTypes();

void RegisterAdventureTypes();
void RegisterEventTypes(); // live events
void RegisterLeagueTypes();
void RegisterLootTypes();
void RegisterMailTypes();
void RegisterMetaGameTypes(); // the meta game's side of bingo rounds
void RegisterMinigameTypes();
void RegisterPlayerTypes();
void RegisterPowerupTypes();
void RegisterQuestTypes();  // includes stickers
void RegisterRewardTypes(); // includes loot/providers
void RegisterSegmentationTypes();
void RegisterTutorialTypes();
void RegisterZidorTypes();

} // namespace Brackwen::Sim
