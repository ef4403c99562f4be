#pragma once

namespace Brackwen::Server {

// Registers the types of this layer, and of the layers below it, by name. ServerHost::Init() calls it. Programs that
// read players' data or content without Init() must call it during startup.
void RegisterServerTypes();

} // namespace Brackwen::Server
