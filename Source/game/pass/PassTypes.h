#pragma once
// Registers the types of passes by name, and their commands.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterPassTypes();
void RegisterPassViews(SharedValueViewResolver& views); // for the data that their commands fetch

} // namespace Brackwen::Sim
