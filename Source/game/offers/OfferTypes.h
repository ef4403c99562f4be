#pragma once
// The types of offers by name, and their commands.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterOfferTypes();
void RegisterOfferViews(SharedValueViewResolver& views); // what their commands ask the server for

} // namespace Brackwen::Sim
