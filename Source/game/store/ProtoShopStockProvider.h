#pragma once
// A part of the shop's stock: its items, and how many of each a player may buy until the next restock.
//
//     "always_active_shop_stock_providers": {"dailies": {
//         "infinitely_stocked": ["shop_items.chips_small"],
//         "allowances": {"shop_items.free_chips": 1},
//         "random_stock": {"roll_strategy": "weighted", "table_entries": [
//             {"weight": 1, "shop_item": "shop_items.bargain", "max_allowance": 3}]},
//         "restock": {"interval": "Daily", "costs": [{"spendable": "Sim.Resources[@p{resources.gold}]", "amount": 5}]}}}
//
// Providers under "always_active_shop_stock_providers" are part of every player's shop (ShopStockProvider.h).
#include "game/ProtoRequirement.h"
#include "game/loot/ProtoRandomTable.h"
#include "game/resources/ProtoCosts.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Store {
class ShopStockProviderContext;
}

namespace Brackwen::Sim::Proto {

class ProtoShopItem;

enum class StockInterval : int32_t { Never, Daily, Weekly, BiWeekly, Monthly };
void Describe(DescriptionOf<StockInterval>& type);

class ProtoShopStockProvider final : public ProtoObject {
public:
    using Context = Store::ShopStockProviderContext;
    template<class T> using Expression = Ref<Express::CompiledExpression<Context, T>>;

    class RandStockEntry final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<RandStockEntry>& type);
        void Validate(IValidationServices& services) override;

        ProtoRef<ProtoShopItem> ShopItem;
        Expression<int32_t> MinAllowanceExp, MaxAllowanceExp; // at least one of them is set
    };

    class RestockRules final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<RestockRules>& type);

        StockInterval Interval = StockInterval::Never;
        Expression<TimeSpan> DailyTime, TimeAfterPurchase; // have no effect
        Ref<ProtoRequirement<Context>> ManualRestockRequirement;
        Ref<ProtoCosts<Context>> Costs;
    };

    static void Describe(DescriptionOf<ProtoShopStockProvider>& type);
    void Validate(IValidationServices& services) override;

    StockInterval RestockInterval() const { return Restock ? Restock->Interval : StockInterval::Never; }

    Ref<ProtoRandomTable<Context, RandStockEntry>> RandomStock; // may be null, like Restock
    Array<ProtoRef<ProtoShopItem>> InfinitelyStockedItemRefs;
    Dictionary<ProtoRef<ProtoShopItem>, Expression<int32_t>> Allowances;
    Ref<RestockRules> Restock;
};

} // namespace Brackwen::Sim::Proto
