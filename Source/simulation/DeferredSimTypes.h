#pragma once

namespace Qz::DeferredSim {

// Makes the types of this layer and of those below known by name. Every program that reads stored simulations or
// commands calls it at its start.
void RegisterDeferredSimTypes();

} // namespace Qz::DeferredSim
