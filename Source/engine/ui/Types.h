#pragma once

namespace Qz::Engine {

void RegisterUITypes(); // once, at start: templates find the components of this folder by name

} // namespace Qz::Engine
