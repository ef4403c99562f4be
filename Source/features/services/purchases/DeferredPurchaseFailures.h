#pragma once
// Payments that the platform's store has reported as failed. The player is told after a short delay, because the store
// may still report that the payment has succeeded.
//
//     failures.AddPurchaseFailure(product, wasCanceled, clock->Elapsed());
//     failures.RemovePurchaseFailures(product);                              // the payment has succeeded after all
//     for (const auto& failure : failures.TakeDue(clock->Elapsed())) …       // every frame
#include "content/Names.h"
#include "runtime/time/TimeSpan.h"

#include <string>
#include <vector>

namespace Brackwen::Client {

class DeferredPurchaseFailures {
public:
    static constexpr TimeSpan InitialDelay = TimeSpan::FromSeconds(2);
    static constexpr TimeSpan ResetDelay = TimeSpan::FromSeconds(5); // used when the player returns to the game

    struct Failure {
        std::string productId;
        bool canceled = false;
        TimeSpan fireTime;
    };

    void AddPurchaseFailure(const std::string& productId, bool canceled, TimeSpan now) {
        _failures.push_back({productId, canceled, now + InitialDelay});
    }
    void RemovePurchaseFailures(const std::string& productId) {
        std::erase_if(_failures, [&](const Failure& failure) { return failure.productId == productId; });
    }
    void ResetPurchaseFailureTimers(TimeSpan now) {
        for (Failure& failure : _failures) failure.fireTime = now + ResetDelay;
    }

    std::vector<Failure> TakeDue(TimeSpan now) { // oldest first
        auto end = _failures.begin();
        while (end != _failures.end() && end->fireTime <= now) ++end;
        std::vector<Failure> due(_failures.begin(), end);
        _failures.erase(_failures.begin(), end);
        return due;
    }

private:
    std::vector<Failure> _failures;
};

} // namespace Brackwen::Client
