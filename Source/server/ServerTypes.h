#pragma once

namespace Brackwen::Server {

// Registers the types of this layer and the layers below by name. ServerHost calls it. Programs that read players' data
// or content without a ServerHost call it at their start.
void RegisterServerTypes();

} // namespace Brackwen::Server
