#pragma once

namespace Qz::Express {

// Makes the types of this library known by name. Every program that compiles or loads expressions calls it at its
// start.
void RegisterExpressionTypes();

} // namespace Qz::Express
