#pragma once
// Creates the cards of a round. All random numbers for the cards are generated here, so a change to their order or
// number changes the whole round. If client and server both deal cards, as for club bingo, the cards are identical.
//
//     Array<Ref<ZidorCardData>> cards = GenerateZidorCards(*sim->Random(), *room, 2, betLevel, scriptedGame);
#include "game/zidor/cards/ZidorCardData.h"
#include "simulation/random/IRandomNumberGenerator.h"

namespace Brackwen::Sim::Proto {
class ProtoScriptedZidorGame;
class ProtoSingleZidorRoomData;
class ProtoZidorBetLevel;
class ProtoZidorRoom;
} // namespace Brackwen::Sim::Proto

namespace Vintrel::Sim::ZidorSim {

using ZidorCards = Array<Ref<ZidorCardData>>;

// For a player. The patterns include the jackpots of the bet level and of the room. If `scriptedGame` is given, it
// defines the numbers on the cards.
ZidorCards GenerateZidorCards(IRandomNumberGenerator& random, const ProtoZidorRoom& room, int32_t cardCount,
                              const ProtoRef<ProtoZidorBetLevel>& betLevel,
                              const Ref<ProtoScriptedZidorGame>& scriptedGame = {});
// For a bot. Bots don't play for jackpots.
ZidorCards GenerateZidorCards(IRandomNumberGenerator& random, const ProtoZidorRoom& room, int32_t cardCount);
ZidorCards GenerateZidorCards(IRandomNumberGenerator& random, const ProtoRef<ProtoZidorCard>& card,
                              const ZidorCardData::Patterns& patterns, int32_t cardCount,
                              const Ref<ProtoScriptedZidorGame>& scriptedGame = {},
                              const ProtoRef<ProtoSingleZidorRoomData>& singleRoomData = {});

} // namespace Vintrel::Sim::ZidorSim
