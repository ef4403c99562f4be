#pragma once
// Registers the types and commands of offers.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterOfferTypes();
void RegisterOfferViews(SharedValueViewResolver& views); // for the data that offer commands fetch

} // namespace Brackwen::Sim
