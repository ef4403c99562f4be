#include "game/zidor/ZidorTypes.h"

#include "game/quests/StickerCollections.h"
#include "game/zidor/cards/SingleCardData.h"
#include "game/zidor/cards/ZidorCardData.h"
#include "game/zidor/content/LinkedContent.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/content/RoomCosmetics.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "game/zidor/content/ZidorAwards.h"
#include "game/zidor/round/ZidorSim.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

using namespace Proto;

void RegisterZidorTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoBonusBetTierRewards>(),
                                    &TypeOf<ProtoBonusRound>(),
                                    &TypeOf<ProtoBotSettings>(),
                                    &TypeOf<ProtoCheatPowerups>(),
                                    &TypeOf<ProtoColor32>(),
                                    &TypeOf<ProtoFTUESequence>(),
                                    &TypeOf<ProtoPayTable>(),
                                    &TypeOf<ProtoPayTablePage>(),
                                    &TypeOf<ProtoPowerup>(),
                                    &TypeOf<ProtoRoomCardProgress>(),
                                    &TypeOf<ProtoRoomItem>(),
                                    &TypeOf<ProtoRoomMiniCard>(),
                                    &TypeOf<ProtoScheduledEvent>(),
                                    &TypeOf<ProtoScriptedZidorGame>(),
                                    &TypeOf<ProtoSingleItemLayout>(),
                                    &TypeOf<ProtoSingleItemLayoutPattern>(),
                                    &TypeOf<ProtoSingleRoomCard>(),
                                    &TypeOf<ProtoSingleRoomCardLayout>(),
                                    &TypeOf<ProtoSingleRoomZidorCondition>(),
                                    &TypeOf<ProtoSingleZidorCardData>(),
                                    &TypeOf<ProtoSingleZidorRoomData>(),
                                    &TypeOf<ProtoStickerCollection>(),
                                    &TypeOf<ProtoStickerLootTable>(),
                                    &TypeOf<ProtoZidorAward>(),
                                    &TypeOf<ProtoZidorBetLevel>(),
                                    &TypeOf<ProtoZidorCard>(),
                                    &TypeOf<ProtoZidorColumnCollection>(),
                                    &TypeOf<ProtoZidorItemPattern>(),
                                    &TypeOf<ProtoZidorPattern>(),
                                    &TypeOf<ProtoZidorRoom>(),
                                    &TypeOf<ProtoZidorRoundel>()});
    Types::Register("BrackwenSim",
                    {&TypeOf<EventPowerupMultipliers>(), &TypeOf<EventPreplacedPowerups>(), &TypeOf<EventRoom>(),
                     &TypeOf<SingleCardData>(), &TypeOf<ProtoZidorPlayerProfile>(), &TypeOf<ZidorCardData>()});
}

} // namespace Brackwen::Sim
