#include "game/store/ProtoIAPList.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

void ProtoIAPList::Describe(DescriptionOf<ProtoIAPList>& type) {
    ProtoDescription b(type);
    b.Category("iap_lists");
    QZ_KEY(Price, "price");
    QZ_KEY(IAPsByProvider, "provider_ids");
    b.Property("Name", &ProtoIAPList::Name);
}

void ProtoIAPList::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (IAPsByProvider.Count() == 0) services.RecordError("No providers were defined for IAP " + Name());
    for (const auto& [provider, products] : IAPsByProvider)
        if (products.empty())
            services.RecordError("No IAP values were defined for IAP provider " + provider + " for IAP " + Name());
}

bool ProtoIAPList::Sells(const std::string& productID) const {
    return std::ranges::any_of(IAPsByProvider, [&](const auto& provider) {
        return std::ranges::find(provider.second, productID) != provider.second.end();
    });
}

} // namespace Brackwen::Sim::Proto
