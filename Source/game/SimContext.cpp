#include "game/SimContext.h"

namespace Brackwen::Sim {

void IRandomContext::Describe(DescriptionOf<IRandomContext>& type) { type.Property("Random", &IRandomContext::Random); }

} // namespace Brackwen::Sim
