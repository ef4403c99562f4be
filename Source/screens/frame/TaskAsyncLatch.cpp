#include "screens/frame/TaskAsyncLatch.h"

namespace Qz::DeferredClient {

TaskAsyncLatch::TaskAsyncLatch(int32_t counter) : _counter(counter) {
    if (counter < 0) throw ArgumentOutOfRangeException("counter", "Value must be positive or zero");
    if (counter == 0) _completion.SetResult();
}

void TaskAsyncLatch::IncrementCounter() {
    if (!TryIncrementCounter())
        throw InvalidOperationException("Cannot increment on a TaskAsyncLatch that has already been completed.");
}

bool TaskAsyncLatch::TryIncrementCounter() { return TryChangeCounter(+1); }

void TaskAsyncLatch::DecrementCounter() {
    if (!TryDecrementCounter()) throw InvalidOperationException("More decrement calls than expected");
}

bool TaskAsyncLatch::TryDecrementCounter() { return TryChangeCounter(-1); }

bool TaskAsyncLatch::TryChangeCounter(int32_t change) {
    int32_t counter = _counter;
    do {
        if (counter == 0) return false;
    } while (!_counter.compare_exchange_weak(counter, counter + change));
    if (counter + change == 0) _completion.SetResult();
    return true;
}

} // namespace Qz::DeferredClient
