#include "features/services/purchases/PaymentMemory.h"

#include "core/config/Json.h"

namespace Brackwen::Client {

static constexpr const char* cKey = "begun_payments";

PaymentMemory::PaymentMemory(Ref<Engine::Preferences> preferences) : _preferences(std::move(preferences)) {
    const JsonValue kept = JsonValue::Parse(_preferences->GetText(cKey, "{}"));
    for (const auto& [product, payment] : kept.As<JsonObject>()) {
        const auto text = [&](const char* key) { return Json::GetValue<std::string>(payment, key); };
        _payments.Add(product, {.Request = {text("list"), text("item"), text("offer"), text("source")},
                                .QzID = Json::GetValue<int64_t>(payment, "player"),
                                .IsUnderWay = !Json::GetValue<bool>(payment, "failed")});
    }
}

void PaymentMemory::Keep(const std::string& productId, KeptPayment payment) {
    _payments[productId] = std::move(payment);
    Save();
}

void PaymentMemory::SetUnderWay(const std::string& productId, bool isUnderWay) {
    if (IsUnderWay(productId) == isUnderWay) return;
    _payments[productId].IsUnderWay = isUnderWay;
    Save();
}

bool PaymentMemory::IsUnderWay(const std::string& productId) const {
    const KeptPayment* payment = Find(productId);
    return payment && payment->IsUnderWay;
}

// Writes to disk immediately, because the game may be closed while the player is paying.
void PaymentMemory::Save() {
    JsonObject kept;
    for (const auto& [product, payment] : _payments)
        kept.Set(product, JsonObject{{"list", payment.Request.IAPList},
                                     {"item", payment.Request.StoreItem},
                                     {"offer", payment.Request.OfferName},
                                     {"source", payment.Request.Source},
                                     {"player", payment.QzID},
                                     {"failed", !payment.IsUnderWay}});
    _preferences->SetText(cKey, JsonValue(kept).ToJson());
    _preferences->Save();
}

} // namespace Brackwen::Client
