#pragma once
// Generates names for bots that look like players' names: "LuckyLlama", "xX_CORGI7_Xx".
#include "simulation/random/IRandomNumberGenerator.h"

namespace Vintrel::Sim::ZidorSim::FakeNameGenerator {

std::string Generate(Qz::DeferredSim::IRandomNumberGenerator& random);

} // namespace Vintrel::Sim::ZidorSim::FakeNameGenerator
