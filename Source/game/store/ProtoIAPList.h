#pragma once
// A product that is sold for money: its price, and its ids in the platforms' stores.
//
//     "iap_lists": {"chips_small": {"price": 4.99, "provider_ids": {"apple": ["com.game.chips1"], "default": ["chips1"]}}}
//
// With several ids, players can buy the product again while the previous purchase is still in progress.
#include "content/Names.h"
#include "content/ProtoDescription.h"
#include "core/numbers/FixedPointNumber.h"

namespace Brackwen::Sim::Proto {

class ProtoIAPList final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoIAPList>& type);
    void Validate(IValidationServices& services) override;

    std::string Name() const { return std::string(ProtoName()); }
    bool Sells(const std::string& productID) const; // whether any provider has this id

    FixedPointNumber Price; // US dollars
    Dictionary<std::string, std::vector<std::string>> IAPsByProvider;
};

} // namespace Brackwen::Sim::Proto
