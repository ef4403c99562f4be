#pragma once
// Names as players would choose them, for those who aren't any: "LuckyLlama", "xX_CORGI7_Xx".
#include "simulation/random/IRandomNumberGenerator.h"

namespace Vintrel::Sim::ZidorSim::FakeNameGenerator {

std::string Generate(Qz::DeferredSim::IRandomNumberGenerator& random);

} // namespace Vintrel::Sim::ZidorSim::FakeNameGenerator
