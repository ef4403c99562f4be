#include "game/store/ProtoShopStockProvider.h"

#include "game/store/ProtoShopItem.h"
#include "game/store/ShopStockProvider.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(StockInterval, Never, Daily, Weekly, BiWeekly, Monthly)

void ProtoShopStockProvider::RandStockEntry::Describe(DescriptionOf<RandStockEntry>& type) {
    type.Inside<ProtoShopStockProvider>();
    ProtoDescription b(type);
    QZ_KEY(ShopItem, "shop_item").Required();
    QZ_KEY(MinAllowanceExp, "min_allowance");
    QZ_KEY(MaxAllowanceExp, "max_allowance");
}

void ProtoShopStockProvider::RandStockEntry::Validate(IValidationServices& services) {
    ProtoComponent::Validate(services);
    if (!MinAllowanceExp && !MaxAllowanceExp)
        services.RecordError("Must define either a 'min_allowance' or a 'max_allowance'");
}

void ProtoShopStockProvider::RestockRules::Describe(DescriptionOf<RestockRules>& type) {
    type.Inside<ProtoShopStockProvider>();
    ProtoDescription b(type);
    QZ_KEY(Interval, "interval");
    QZ_KEY(DailyTime, "daily_at");
    QZ_KEY(TimeAfterPurchase, "time_after_first_purchase");
    QZ_KEY(ManualRestockRequirement, "manual_restock_requirement").Validated();
    QZ_KEY(Costs, "costs").Validated();
}

void ProtoShopStockProvider::Describe(DescriptionOf<ProtoShopStockProvider>& type) {
    ProtoDescription b(type);
    b.Category("shop_stock_providers").Category("always_active_shop_stock_providers");
    QZ_KEY(RandomStock, "random_stock").Validated();
    QZ_KEY(InfinitelyStockedItemRefs, "infinitely_stocked").Resolved();
    QZ_KEY(Allowances, "allowances");
    QZ_KEY(Restock, "restock").Validated();
}

void ProtoShopStockProvider::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    for (const auto& [item, allowance] : Allowances) services.RequireReference(item);
    for (const ProtoRef<ProtoShopItem>& item : InfinitelyStockedItemRefs) {
        if (!item) continue;
        if (!item->Costs && !item->IAPProduct.HasValue())
            services.RecordError("'" + item->ProtoPath() +
                                 "' can not be infinitely stocked, needs to have a limited allowance");
        if (Allowances.Contains(item))
            services.RecordError("'" + item->ProtoPath() +
                                 "' can not be both infinitely stocked and have an allowance");
    }
}

} // namespace Brackwen::Sim::Proto
