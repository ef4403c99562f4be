#pragma once
// The types of this layer that content, stored data and messages refer to by name.
//
//     RegisterMetaTypes();               // once, at start
//
// Every program that compiles or loads content, or works with players, calls it. Each folder has a list of its own with
// its content classes and commands, such as powerups/PowerupTypes.cpp. Some folders declare their functions in a header
// of their own, such as clubs/ClubTypes.h.

namespace Brackwen::Sim {

// Registers the types of this layer and the layers below by name, and the content classes in the library "BrackwenSim".
void RegisterMetaTypes();

void RegisterAdventureTypes();
void RegisterEventTypes(); // live events
void RegisterLeagueTypes();
void RegisterLootTypes();
void RegisterMailTypes();
void RegisterMetaGameTypes(); // rounds as the meta game sees them
void RegisterMinigameTypes();
void RegisterPlayerTypes();
void RegisterPowerupTypes();
void RegisterQuestTypes();  // also stickers
void RegisterRewardTypes(); // also loot/providers
void RegisterSegmentationTypes();
void RegisterTutorialTypes();
void RegisterZidorTypes();

} // namespace Brackwen::Sim
