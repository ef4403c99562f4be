#pragma once
// Remembers which player on this device was the last to begin buying each product, and for which item of the shop. The
// platform's store may report a payment long after the game has ended, and may not say whose it is. So an entry stays
// until the next purchase of the product.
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
    bool IsUnderWay = false; // the store was asked; the payment hasn't failed, and the item hasn't come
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
    Dictionary<std::string, KeptPayment> _payments; // by product
};

} // namespace Brackwen::Client
