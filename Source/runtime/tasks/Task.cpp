#include "runtime/tasks/Task.h"

#include "runtime/Exception.h"
#include "runtime/tasks/AggregateException.h"

namespace Qz {

void TaskPromise::unhandled_exception() noexcept {
    try {
        throw;
    } catch (const OperationCanceledException&) {
        _state->SetFailure(std::current_exception(), TaskState::Status::Cancelled);
    } catch (...) {
        _state->SetFailure(std::current_exception());
    }
}

// The coroutine and its parameters go first: whoever waits may count on that.
void TaskPromise::Finish(std::coroutine_handle<> coroutine, TaskPromise& promise) noexcept {
    TaskState* state = std::exchange(promise._state, nullptr);
    coroutine.destroy();
    state->End();
    state->ReleaseSource();
}

AggregateException Task<void>::AllFailures() const { return State().AllFailures(); }

void Task<void>::RaiseNoTask() { throw NullReferenceException("There is no task."); }

} // namespace Qz
