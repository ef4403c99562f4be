#include "features/store/StoreServices.h"

#include "game/store/Shop.h"

namespace Brackwen::Client {

StoreServices::StoreServices(Container& container)
    : MetaServices(container), Money(container.TryResolve<IInAppPurchases>()), _container(RefTo(&container)) {}

std::string StoreServices::ProductOf(const ShopItem& item) const {
    return Money ? item.GetNameFirstRealProduct(Money->ProviderName()) : "";
}

std::string StoreServices::MoneyPriceOf(const ShopItem& item) const {
    const std::string product = ProductOf(item);
    return product.empty() ? "" : Money->PriceOf(product);
}

bool StoreServices::IsSoldHere(const ShopItem& item) const {
    return item.IAPProductName().empty() || !MoneyPriceOf(item).empty();
}

} // namespace Brackwen::Client
