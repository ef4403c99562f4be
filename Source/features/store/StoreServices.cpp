#include "features/store/StoreServices.h"

#include "game/store/Shop.h"

#include <ranges>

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

std::string ShowCosts(const std::vector<SpendableAndAmount>& costs, ResourceModel& first) {
    first.Set({}, 0);
    std::string text;
    for (const SpendableAndAmount& cost : std::views::reverse(costs))
        if (const auto resource = cost.Spendable.As<Resource>()) {
            first.Set(resource, cost.Amount);
            text = first.CostString->Value() + (text.empty() ? "" : " " + text);
        }
    return text;
}

} // namespace Brackwen::Client
