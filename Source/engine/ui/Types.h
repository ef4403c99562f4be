#pragma once

namespace Qz::Engine {

void RegisterUITypes(); // call once during startup, so that templates find the components of this folder

} // namespace Qz::Engine
