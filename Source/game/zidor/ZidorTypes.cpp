#include "game/MetaTypes.h"

#include "game/commands/SimCommandHandlers.h"
#include "game/quests/StickerCollections.h"
#include "game/zidor/ZidorRoom.h"
#include "game/zidor/cards/SingleCardData.h"
#include "game/zidor/cards/ZidorCardData.h"
#include "game/zidor/content/LinkedContent.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/content/RoomCosmetics.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "game/zidor/content/ZidorAwards.h"
#include "game/zidor/room/Connection.h"
#include "game/zidor/room/bots/ProtoBotSettings.h"
#include "game/zidor/round/PowerupManager.h"
#include "game/zidor/round/RoundCommands.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

// Registers all types that are sent during a round: the round itself, commands, and the connection's messages.
static void RegisterRoundTypes() {
    using namespace Vintrel::Sim::ZidorSim;
    Types::Register("BrackwenSim",
                    {&TypeOf<Vintrel::Sim::ZidorSim::ZidorSim>(), &TypeOf<ZidorRoomSim>(), &TypeOf<ZidorSimDTO>(),
                     &TypeOf<EndOfGameMessage>(), &TypeOf<PowerupManager>(), &TypeOf<StateData>(),
                     &TypeOf<RoomCommands::Command>(), &TypeOf<RoomCommands::Join>(), &TypeOf<RoomCommands::Leave>(),
                     &TypeOf<RoomCommands::CallZidor>(), &TypeOf<RoomCommands::CallJackpot>(),
                     &TypeOf<RoomCommands::Refresh>(), &TypeOf<Connection::Handshake>(),
                     &TypeOf<Connection::TimeCoordinationRequest>(), &TypeOf<Connection::TimeCoordinationResponse>(),
                     &TypeOf<Connection::Error>()});
    SimCommandHandlers::Register({&TypeOf<ActivatePowerupCmd>(), &TypeOf<CallZidorCmd>(), &TypeOf<DaubSpaceCmd>(),
                                  &TypeOf<DEBUG_CheatActivatePowerupCmd>(), &TypeOf<DEBUG_CheatDaubSpaceCmd>(),
                                  &TypeOf<DEBUG_EndGameCmd>(), &TypeOf<ExitGameCmd>(), &TypeOf<JoinRoomCmd>(),
                                  &TypeOf<RequestRefreshCmd>()});
}

void RegisterZidorTypes() {
    Types::Register("BrackwenSim", {&TypeOf<ProtoBonusBetTierRewards>(),
                                    &TypeOf<ProtoBonusRound>(),
                                    &TypeOf<ProtoBotSettings>(),
                                    &TypeOf<ProtoCheatPowerups>(),
                                    &TypeOf<ProtoColor32>(),
                                    &TypeOf<ProtoPayTable>(),
                                    &TypeOf<ProtoPayTablePage>(),
                                    &TypeOf<ProtoPowerup>(),
                                    &TypeOf<ProtoRoomCardProgress>(),
                                    &TypeOf<ProtoRoomItem>(),
                                    &TypeOf<ProtoRoomMiniCard>(),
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
    SimCommandHandlers::Register({&TypeOf<SeenRoomUnlockCmd>()});
    RegisterRoundTypes();
}

} // namespace Brackwen::Sim
