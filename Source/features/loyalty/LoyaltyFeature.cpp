#include "loyalty/Types.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature LoyaltyFeature() { return {.Components = Orvenna::StoreComponents()}; }

} // namespace Brackwen::Client
