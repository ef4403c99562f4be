#pragma once

namespace Brackwen::Server {

// Makes the types of this layer and of those below known by name. Every program that has a ServerHost calls it at its
// start.
void RegisterServerTypes();

} // namespace Brackwen::Server
