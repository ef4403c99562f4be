#pragma once
// The code of content patches uses the names of the game and of its content unqualified.
#include "content/Names.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Sim::Proto {}

namespace DCC::Shared {

using namespace Brackwen;
using namespace Brackwen::Sim;
using namespace Brackwen::Sim::Proto;

} // namespace DCC::Shared
