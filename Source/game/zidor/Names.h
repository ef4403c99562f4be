#pragma once
// The types of a round of bingo, with its room, players and cards, are stored and sent under a namespace of their own.
// The game's content uses them as well.
#include "content/Names.h"

namespace Brackwen::Sim::Proto {}

namespace Vintrel::Sim::ZidorSim {

using namespace Brackwen;
using namespace Brackwen::Sim;
using namespace Brackwen::Sim::Proto;

class EndOfGameMessage;
class SingleCardData;
class SpaceData;
class ZidorCardData;
class ZidorRoomSim;
class ZidorSim;
class ZidorSimCommand;
class ZidorSimDTO;

} // namespace Vintrel::Sim::ZidorSim

namespace Brackwen::Sim {

using Vintrel::Sim::ZidorSim::EndOfGameMessage;
using Vintrel::Sim::ZidorSim::SingleCardData;
using Vintrel::Sim::ZidorSim::SpaceData;
using Vintrel::Sim::ZidorSim::ZidorCardData;
using Vintrel::Sim::ZidorSim::ZidorRoomSim;
using Vintrel::Sim::ZidorSim::ZidorSim;
using Vintrel::Sim::ZidorSim::ZidorSimCommand;
using Vintrel::Sim::ZidorSim::ZidorSimDTO;

} // namespace Brackwen::Sim
