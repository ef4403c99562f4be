#pragma once
// The shop's types by name, and its commands.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterStoreTypes();
void RegisterStoreViews(SharedValueViewResolver& views); // what its commands ask the server for

} // namespace Brackwen::Sim
