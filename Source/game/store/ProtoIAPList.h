#pragma once
// Something that is sold for money: what it costs, and the ids under which the platforms' stores sell it.
//
//     "iap_lists": {"chips_small": {"price": 4.99, "provider_ids": {"apple": ["com.game.chips1"], "default": ["chips1"]}}}
//
// If there are several ids, a player can buy it again while the last purchase is still under way.
#include "content/Names.h"
#include "content/ProtoDescription.h"
#include "core/numbers/FixedPointNumber.h"

namespace Brackwen::Sim::Proto {

class ProtoIAPList final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoIAPList>& type);
    void Validate(IValidationServices& services) override;

    std::string Name() const { return std::string(ProtoName()); }
    bool Sells(const std::string& productID) const; // through any provider

    FixedPointNumber Price; // US dollars
    Dictionary<std::string, std::vector<std::string>> IAPsByProvider;
};

} // namespace Brackwen::Sim::Proto
