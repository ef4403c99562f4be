#pragma once
// Registers the types of offers by name, and their commands.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterOfferTypes();
void RegisterOfferViews(SharedValueViewResolver& views); // for the data that their commands fetch

} // namespace Brackwen::Sim
