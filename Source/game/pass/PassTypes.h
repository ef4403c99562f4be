#pragma once
// Registers the types and commands of the passes.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterPassTypes();
void RegisterPassViews(SharedValueViewResolver& views); // for the data that pass commands fetch

} // namespace Brackwen::Sim
