#pragma once
// Remembers what the players on this device wanted when they began to pay. The platform's store may report a payment
// long after the game has ended, and another device of the player may have dropped the reservation since then.
//
//     memory.Keep(product, {request, qzid, reservationId});                 // before the player pays
//     if (const KeptPayment* kept = memory.Find(product)) …
//     memory.MarkAsFailed(product);                                         // the store may still change its mind
//     memory.Forget(product);                                               // the player has got it, or never will
#include "engine/device/Preferences.h"
#include "features/store/InAppPurchases.h"
#include "runtime/collections/Dictionary.h"

namespace Brackwen::Client {

struct KeptPayment {
    PaymentRequest Request;
    int64_t QzID = 0;
    int32_t ReservationId = 0; // its id among that player's reservations
    bool HasFailed = false;    // as far as the store has said
};

class PaymentMemory {
public:
    explicit PaymentMemory(Ref<Engine::Preferences> preferences);

    void Keep(const std::string& productId, KeptPayment payment);
    void MarkAsFailed(const std::string& productId);
    void Forget(const std::string& productId);
    const KeptPayment* Find(const std::string& productId) const { return _payments.Find(productId); }
    const Dictionary<std::string, KeptPayment>& All() const noexcept { return _payments; }

private:
    void Save();

    const Ref<Engine::Preferences> _preferences;
    Dictionary<std::string, KeptPayment> _payments; // by product
};

} // namespace Brackwen::Client
