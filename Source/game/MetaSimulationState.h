#pragma once
// The list of the objects that make up the player's simulation. To add an object, add a line. For each line,
// MetaSimulation has a stored field, a getter and a setter, and expressions can access the object by its property name.
// Plain values are public fields of MetaSimulation instead.
//
//     OBJECT(class QuestManager, _questManager, QuestManager)          sim->QuestManager()->…
//
// MetaSimulation.cpp must include the headers of all listed classes. If the class is a SimObject, the setter adds the
// new object to the simulation and removes the old one.
//
// New players get their objects in MetaSimBuilder.cpp. Players who already have a state get a new object in
// MetaSimGameSystem.cpp. Without a line there, it is null for them.

#define QZ_META_SIM_OBJECTS(OBJECT)                                                                                    \
    OBJECT(class Player, _player, Player)                                                                              \
    OBJECT(class Guild, _guild, Guild)                                                                                 \
    OBJECT(class StatTracker, _stats, Stats)                                                                           \
    OBJECT(class PortraitItemInventory, _portraitItemsInventory, PortraitItems)                                        \
    OBJECT(class ResourceInventory, _resourceInventory, Resources)                                                     \
    OBJECT(class PowerupInventory, _powerupInventory, Powerups)                                                        \
    OBJECT(class LootContainerInventory, _lootContainerInventory, LootContainerInventory)                              \
    OBJECT(class LootContainerManager, _lootContainerManager, LootContainerManager)                                    \
    OBJECT(class GlobalPowerupManager, _globalPowerupManager, GlobalPowerups)                                          \
    OBJECT(class PowerupReinforcement, _powerupReinforcement, PowerupReinforcement)                                    \
    OBJECT(class SlotsManager, _slotsManager, SlotsManager)                                                            \
    OBJECT(Adventures::AdventureManager, _adventureManager, AdventureManager)                                          \
    OBJECT(Quests::QuestManager, _questManager, QuestManager)                                                          \
    OBJECT(class StickerBook, _stickerBook, StickerBook)                                                               \
    OBJECT(class EventScheduler, _eventScheduler, EventScheduler)                                                      \
    OBJECT(class NewDayEventScheduler, _newDayEventScheduler, NewDayEventScheduler)                                    \
    OBJECT(class PopupManager, _popupManager, PopupManager)                                                            \
    OBJECT(class Leagues, _leagues, Leagues)                                                                           \
    OBJECT(class MOTDManager, _motdManager, MOTDManager)                                                               \
    OBJECT(class FriendsList, _friendsList, FriendsList)                                                               \
    OBJECT(class FreePortal, _freePortal, FreePortal)                                                                  \
    OBJECT(Sim::DailyRewards, _dailyRewards, DailyRewards)                                                             \
    OBJECT(Sim::TimeBonus, _timeBonus, TimeBonus)                                                                      \
    OBJECT(Sim::AdMonetizationRewardedVideo, _adMonetizationRewardedVideo, AdMonetizationRewardedVideo)                \
    OBJECT(Sim::LootAccumulator, _lootAccumulator, LootAccumulator)                                                    \
    OBJECT(class WyCorvathPersistence, _corvathPersistence, Loyalty)                                                   \
    OBJECT(class EconEQMetaData, _econEQMetaData, EconEQMetaData)                                                      \
    OBJECT(class IAPPersistence, _iapPersistence, IAPPersistence)                                                      \
    OBJECT(class TacticalOfferManager, _tacticalOfferManager, TacticalOfferManager)                                    \
    OBJECT(Store::Shop, _shop, Shop)                                                                                   \
    OBJECT(class SegmentationManager, _segmentationManager, SegmentationManager)                                       \
    OBJECT(class ZidorPassMetaData, _zidorPassMetaData, ZidorPass)                                                     \
    OBJECT(class BattlePassManager, _battlePassManager, BattlePassManager)                                             \
    OBJECT(DCC::Shared::ABMetaData, _abMetaData, AbMetaData)
