#pragma once
// Creates the cards of a round. Everything random about them is drawn here, so the order and number of the draws decide
// the round. Where the phone and the server both deal cards, as for club bingo, they get the same ones.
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

// For a player, with the jackpots of the bet and of the room. A scripted game says what is on its cards.
ZidorCards GenerateZidorCards(IRandomNumberGenerator& random, const ProtoZidorRoom& room, int32_t cardCount,
                              const ProtoRef<ProtoZidorBetLevel>& betLevel,
                              const Ref<ProtoScriptedZidorGame>& scriptedGame = {});
// For a bot, which doesn't play for jackpots.
ZidorCards GenerateZidorCards(IRandomNumberGenerator& random, const ProtoZidorRoom& room, int32_t cardCount);
ZidorCards GenerateZidorCards(IRandomNumberGenerator& random, const ProtoRef<ProtoZidorCard>& card,
                              const ZidorCardData::Patterns& patterns, int32_t cardCount,
                              const Ref<ProtoScriptedZidorGame>& scriptedGame = {},
                              const ProtoRef<ProtoSingleZidorRoomData>& singleRoomData = {});

} // namespace Vintrel::Sim::ZidorSim
