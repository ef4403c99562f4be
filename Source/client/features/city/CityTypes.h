#pragma once

namespace Brackwen::Client {

// Makes the components of the city's scene known by name.
void RegisterCityTypes();

} // namespace Brackwen::Client
