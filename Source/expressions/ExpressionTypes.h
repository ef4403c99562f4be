#pragma once

namespace Qz::Express {

// Registers the types of this library by name. Programs that compile or load expressions must call this function during
// startup.
void RegisterExpressionTypes();

} // namespace Qz::Express
