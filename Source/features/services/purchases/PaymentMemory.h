#pragma once
// Remembers which player on this device last began to buy each product, and for which shop item. The platform's store
// may report a payment in a later session, and without the player's id. Entries are therefore kept until the next
// purchase of the product.
//
//     memory.Keep(product, {request, qzid});
//     memory.SetUnderWay(product, true);                                    // before the player pays
//     if (const KeptPayment* kept = memory.Find(product)) …
//     memory.SetUnderWay(product, false);
#include "engine/device/Preferences.h"
#include "features/store/InAppPurchases.h"
#include "runtime/collections/Dictionary.h"

namespace Brackwen::Client {

struct KeptPayment {
    PaymentRequest Request;
    int64_t QzID = 0;
    bool IsUnderWay = false; // the payment was started, hasn't failed, and hasn't delivered the item yet
};

class PaymentMemory {
public:
    explicit PaymentMemory(Ref<Engine::Preferences> preferences);

    void Keep(const std::string& productId, KeptPayment payment);
    void SetUnderWay(const std::string& productId, bool isUnderWay);
    bool IsUnderWay(const std::string& productId) const;
    const KeptPayment* Find(const std::string& productId) const { return _payments.Find(productId); }
    const Dictionary<std::string, KeptPayment>& All() const noexcept { return _payments; }

private:
    void Save();

    const Ref<Engine::Preferences> _preferences;
    Dictionary<std::string, KeptPayment> _payments; // by product id
};

} // namespace Brackwen::Client
