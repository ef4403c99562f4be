#pragma once
// Remembers which player on this device has begun to buy each product, and what for. The platform's store may report a
// payment long after the game has ended, and may not say whose it is. Only the next purchase of the product replaces
// it.
//
//     memory.Keep(product, {request, qzid});                                // before the player pays
//     if (const KeptPayment* kept = memory.Find(product)) …
//     memory.MarkAsOver(product);
#include "engine/device/Preferences.h"
#include "features/store/InAppPurchases.h"
#include "runtime/collections/Dictionary.h"

namespace Brackwen::Client {

struct KeptPayment {
    PaymentRequest Request;
    int64_t QzID = 0;
    bool IsOver = false; // it has failed or brought its item, though the store may still report a payment
};

class PaymentMemory {
public:
    explicit PaymentMemory(Ref<Engine::Preferences> preferences);

    void Keep(const std::string& productId, KeptPayment payment);
    void MarkAsOver(const std::string& productId);
    const KeptPayment* Find(const std::string& productId) const { return _payments.Find(productId); }
    const Dictionary<std::string, KeptPayment>& All() const noexcept { return _payments; }

private:
    void Save();

    const Ref<Engine::Preferences> _preferences;
    Dictionary<std::string, KeptPayment> _payments; // by product
};

} // namespace Brackwen::Client
