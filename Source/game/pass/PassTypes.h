#pragma once
// Registers the types of passes by name, and their commands.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterPassTypes();
void RegisterPassViews(SharedValueViewResolver& views); // what their commands ask the server for

} // namespace Brackwen::Sim
