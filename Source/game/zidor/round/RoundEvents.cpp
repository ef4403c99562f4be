#include "game/zidor/round/RoundEvents.h"

#include "game/adventures/ProtoAdventurePoint.h"
#include "game/quests/StickerCollections.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "runtime/text/Format.h"

namespace Vintrel::Sim::ZidorSim {

QZ_RECORD(AnimData, PowerupData, DelayAnimTime, TimeToEnd, Direction, SecondTimeDirection, ListDirections)

std::string AnimData::ToString() const {
    return Format("===AnimTime {0}======RotateFullCycleTime {1}====DelayAnimTime {2}===TimeToEnd {3}==Direction "
                  "({4}.{5})=====SecondTimeDirection ({6}.{7})==========",
                  PowerupData->AnimTime, PowerupData->RotateFullCycleTime, DelayAnimTime, TimeToEnd, Direction.x,
                  Direction.y, SecondTimeDirection.x, SecondTimeDirection.y);
}

QZ_RECORD(IZidorRoomEvent, AdventurePoint, ZidorRoom)

#define ROOM_EVENT(TYPE, ...)                                                                                          \
    void TYPE::Describe(DescriptionOf<TYPE>& type) {                                                                   \
        using Self = TYPE;                                                                                             \
        type.Implements<Vintrel::Sim::ZidorSim::IZidorRoomEvent>();                                                    \
        QZ_EACH(QZ_RECORD_FIELD, AdventurePoint, ZidorRoom, __VA_ARGS__)                                               \
    }
ROOM_EVENT(DaubedSpaceEvent, CardIndex, Number, IsUserDaub, IsPowerball, Powerup, SubSymbolPowerup, FromPowerup,
           AddedPowerupEnergy, HasBlackout, DaubLoot, PowerupLoot, AnimationData)
ROOM_EVENT(LocalPlayerCalledZidorEvent, Zidor, TotalBingosOnCard, CardIndex)
ROOM_EVENT(LocalPlayerCalledJackpotEvent, Pattern, BetLevel, CardIndex)
ROOM_EVENT(CardStateUpdateEvent, CardIndex, CardState)
ROOM_EVENT(UpdateSingleItemLoot, CardIndex, SingleImageIndex)
ROOM_EVENT(PlayHighlightSpaceEvent, CardIndex, Number)
ROOM_EVENT(StopHighlightSpaceEvent, CardIndex, Number)
ROOM_EVENT(PowerupActivatedEvent, PowerupUsed, NextPowerup, Index, TotalPowerups)

QZ_RECORD(RoundStartTimeEvent, RoundStartTime)
QZ_RECORD(NextPowerupEvent, NextPowerup)
QZ_RECORD(PowerupAddedToSpaceEvent, CardIndex, Number, PowerupAdded, IsPrePlaced, OrderIndex)
QZ_RECORD(PowerupRemovedFromSpaceEvent, CardIndex, Number, PowerupRemoved, OrderIndex)

} // namespace Vintrel::Sim::ZidorSim

namespace Brackwen::Sim::Proto {

ROOM_EVENT(PlayedZidorGameEvent, IsMaxBet, ZidorCardCount, BetAmount, ChipsReward)

} // namespace Brackwen::Sim::Proto
