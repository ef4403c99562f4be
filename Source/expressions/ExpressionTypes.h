#pragma once

namespace Qz::Express {

// Registers the types of this library by name. Every program that compiles or loads expressions must call it when it
// starts.
void RegisterExpressionTypes();

} // namespace Qz::Express
