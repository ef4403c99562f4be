#pragma once

namespace Qz::DeferredSim {

// Registers the types of this layer and the layers below by name. Every program that reads stored simulations or
// commands must call RegisterDeferredSimTypes() during startup.
void RegisterDeferredSimTypes();

} // namespace Qz::DeferredSim
