#include "features/store/StoreServices.h"

#include "game/store/Shop.h"

namespace Brackwen::Client {

StoreServices::StoreServices(Container& container)
    : MetaServices(container), Money(container.TryResolve<IInAppPurchases>()), _container(RefTo(&container)) {}

std::string StoreServices::MoneyPriceOf(const ShopItem& item) const {
    const std::string product = Money ? item.GetNameFirstRealProduct(Money->ProviderName()) : "";
    return product.empty() ? "" : Money->PriceOf(product);
}

bool StoreServices::IsSoldHere(const ShopItem& item) const {
    return item.IAPProductName().empty() || !MoneyPriceOf(item).empty();
}

} // namespace Brackwen::Client
