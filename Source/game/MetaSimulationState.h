#pragma once
// What is stored of the player's simulation: all there is to add for something new. MetaSimulation gets a field, a
// getter and a setter of each line, and expressions see it under its property's name.
//
//     OBJECT(class QuestManager, _questManager, QuestManager)          sim->QuestManager()->…
//     VALUE(int32_t, _unreadMailCount, UnreadMailCount)                sim->SetUnreadMailCount(3);
//
// What an OBJECT line names has to be included in MetaSimulation.cpp. The setter of one that is a SimObject registers
// it in the simulation, and takes the one before it out.

#define META_SIM_OBJECTS(OBJECT)                                                                                       \
    OBJECT(class Player, _player, Player)                                                                              \
    OBJECT(class StatTracker, _stats, Stats)                                                                           \
    OBJECT(class PortraitItemInventory, _portraitItemsInventory, PortraitItems)                                        \
    OBJECT(class ResourceInventory, _resourceInventory, Resources)                                                     \
    OBJECT(class GlobalPowerupManager, _globalPowerupManager, GlobalPowerups)                                          \
    OBJECT(class WyCorvathPersistence, _corvathPersistence, Loyalty)                                                   \
    OBJECT(DCC::Shared::ABMetaData, _abMetaData, AbMetaData)

#define META_SIM_VALUES(VALUE)                                                                                         \
    /* The version of the content that the state expects, and the segments that the player is in. */                   \
    VALUE(std::string, _staticDataHash, StaticDataHash)                                                                \
    VALUE(std::string, _dynamicDataHash, DynamicDataHash)                                                              \
    VALUE(std::string, _segmentedInfo, SegmentedInfo)                                                                  \
    /* Sessions. */                                                                                                    \
    VALUE(DateTime, _initialSessionDate, InitialSessionDate)                                                           \
    VALUE(DateTime, _latestSessionDate, LatestSessionDate)                                                             \
    VALUE(int32_t, _totalDaysPlayed, TotalDaysPlayed)                                                                  \
    VALUE(int32_t, _totalSessionsPlayed, TotalSessionsPlayed)                                                          \
    VALUE(std::string, _clientVersion, ClientVersion)                                                                  \
    VALUE(std::string, _serverVersion, ServerVersion)                                                                  \
    VALUE(DateTime, _firstSessionTime, FirstSessionTime)                                                               \
    VALUE(DateTime, _firstInstallTime, FirstInstallTime)                                                               \
    VALUE(DateTime, _firstFBConnectTime, FirstFBConnectTime)                                                           \
    /* What the server knows of the player. */                                                                         \
    VALUE(std::string, _corvathSupportCode, CorvathSupportCode)                                                        \
    VALUE(float, _averageIap2Week, AverageIap2Week)                                                                    \
    VALUE(int32_t, _chipSpent, ChipSpent)                                                                              \
    VALUE(int32_t, _dailyCard, DailyCard)                                                                              \
    VALUE(int32_t, _unreadMailCount, UnreadMailCount)                                                                  \
    /* Rewards. */                                                                                                     \
    VALUE(bool, _hasClaimedNotificationPermissionReward, HasClaimedNotificationPermissionReward)                       \
    VALUE(bool, _hasClaimedFacebookReward, HasClaimedFacebookReward)                                                   \
    VALUE(bool, _hasClaimedTimeBonus, HasClaimedTimeBonus)                                                             \
    VALUE(bool, _hasClaimedAdMonetizationRewardedVideo, HasClaimedAdMonetizationRewardedVideo)                         \
    VALUE(int32_t, _totalLPIntervalsGranted, TotalLPIntervalsGranted)                                                  \
    VALUE(DateTime, _lastLPIntervalGranted, LastLPIntervalGranted)                                                     \
    VALUE(DateTime, _clubZidorScheduledResetTime, ClubZidorScheduledResetTime)                                         \
    VALUE(DateTime, _lastStickerRequestTime, LastStickerRequestTime)                                                   \
    /* What the player has seen. */                                                                                    \
    VALUE(bool, _hasSeenTown, HasSeenTown)                                                                             \
    VALUE(bool, _hasSeenLPStore, HasSeenLPStore)                                                                       \
    VALUE(bool, _hasSeenPVPAvailable, HasSeenPVPAvailable)                                                             \
    VALUE(bool, _hasSeenBossBashAvailable, HasSeenBossBashAvailable)
