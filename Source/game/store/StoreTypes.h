#pragma once
// Registers the shop's types and commands, so that they can be found by name.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterStoreTypes();
void RegisterStoreViews(SharedValueViewResolver& views); // registers the documents that the shop's commands request

} // namespace Brackwen::Sim
