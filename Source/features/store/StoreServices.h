#pragma once
// The services that all screens with something for sale share.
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

    // The start of countdowns: a second ago, because they show nothing during their first second.
    DateTime CountdownStart() const { return Time->CoordinatedNow() - TimeSpan::FromSeconds(1); }

    // Empty for an item that isn't sold for money, or not on this device.
    std::string ProductOf(const ShopItem& item) const; // its name in the device's store
    std::string MoneyPriceOf(const ShopItem& item) const;
    bool IsSoldHere(const ShopItem& item) const; // false if it costs money and this device doesn't sell it

    Ref<IInAppPurchases> Money; // may be null

private:
    WeakRef<Container> _container;
};

// Returns the text of a button, which lists all costs; empty if there are none. The model is set to the first of them.
std::string ShowCosts(const std::vector<SpendableAndAmount>& costs, ResourceModel& first);

} // namespace Brackwen::Client
