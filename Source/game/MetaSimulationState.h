#pragma once
// The objects that make up the player's simulation: all there is to add for something new. MetaSimulation gets a stored
// field, a getter and a setter of each line, and expressions see it under its property's name. Plain values that are
// stored beside them are public fields of MetaSimulation.
//
//     OBJECT(class QuestManager, _questManager, QuestManager)          sim->QuestManager()->…
//
// What an OBJECT line names has to be included in MetaSimulation.cpp. The setter of one that is a SimObject registers
// it in the simulation, and takes the one before it out.

#define META_SIM_OBJECTS(OBJECT)                                                                                       \
    OBJECT(class Player, _player, Player)                                                                              \
    OBJECT(class StatTracker, _stats, Stats)                                                                           \
    OBJECT(class PortraitItemInventory, _portraitItemsInventory, PortraitItems)                                        \
    OBJECT(class ResourceInventory, _resourceInventory, Resources)                                                     \
    OBJECT(class PowerupInventory, _powerupInventory, Powerups)                                                        \
    OBJECT(class LootContainerInventory, _lootContainerInventory, LootContainerInventory)                              \
    OBJECT(class LootContainerManager, _lootContainerManager, LootContainerManager)                                    \
    OBJECT(class GlobalPowerupManager, _globalPowerupManager, GlobalPowerups)                                          \
    OBJECT(class WyCorvathPersistence, _corvathPersistence, Loyalty)                                                   \
    OBJECT(DCC::Shared::ABMetaData, _abMetaData, AbMetaData)
