#pragma once

namespace Brackwen::Server {

// Registers the types of this layer and the layers below by name. Every program that has a ServerHost calls it at its
// start.
void RegisterServerTypes();

} // namespace Brackwen::Server
