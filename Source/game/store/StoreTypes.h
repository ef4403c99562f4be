#pragma once
// Registers the types of the shop by name, and its commands.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterStoreTypes();
void RegisterStoreViews(SharedValueViewResolver& views); // the documents that the shop's commands request

} // namespace Brackwen::Sim
