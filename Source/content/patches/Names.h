#pragma once
// Code for content patches uses the names of the game and its content unqualified.
#include "content/Names.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Sim::Proto {}

namespace DCC::Shared {

using namespace Brackwen;
using namespace Brackwen::Sim;
using namespace Brackwen::Sim::Proto;

} // namespace DCC::Shared
