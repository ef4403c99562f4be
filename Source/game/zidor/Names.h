#pragma once
// The namespace for the types of a bingo round: its room, players and cards. The namespace is part of the type names
// that are stored and sent. The aliases below make the types available to the game's content.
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
