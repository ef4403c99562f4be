#pragma once
// Services for all screens that sell items.
//
//     const StoreServices services(*_container.Lock());
//     if (services.IsSoldHere(*item)) label->Set(services.MoneyPriceOf(*item));
#include "features/MetaServices.h"
#include "features/hud/ResourceModel.h"
#include "features/store/InAppPurchases.h"
#include "game/store/ShopItem.h"

namespace Brackwen::Client {

struct StoreServices : MetaServices {
    explicit StoreServices(Container& container);

    Ref<Container> Owner() const { return _container.Lock(); }
    Ref<Sim::Store::Shop> Shop() const { return Player->Shop(); }

    // Returns the start time for countdowns: one second ago, because they show nothing during their first second.
    DateTime CountdownStart() const { return Time->CoordinatedNow() - TimeSpan::FromSeconds(1); }

    // ProductOf and MoneyPriceOf return "" if the item isn't sold for real money on this device.
    std::string ProductOf(const ShopItem& item) const; // the item's product id in the device's store
    std::string MoneyPriceOf(const ShopItem& item) const;
    bool IsSoldHere(const ShopItem& item) const; // false if it costs real money and isn't sold on this device

    Ref<IInAppPurchases> Money; // may be null

private:
    WeakRef<Container> _container;
};

// Returns a button text that lists all costs, or "" if there are none. Sets `first` to the first of them.
std::string ShowCosts(const std::vector<SpendableAndAmount>& costs, ResourceModel& first);

} // namespace Brackwen::Client
