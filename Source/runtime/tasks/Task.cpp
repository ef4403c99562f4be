#include "runtime/tasks/Task.h"

#include "runtime/Exception.h"
#include "runtime/objects/Object.h"
#include "runtime/tasks/AggregateException.h"

namespace Qz {

TaskPromise::TaskPromise(TaskState* state, const Object* self) noexcept
    : _state(state), _self(self && self->Block().TryRetain() ? &self->Block() : nullptr) {}

TaskPromise::~TaskPromise() {
    if (_state) _state->ReleaseSource();
    if (_self) _self->Release();
}

void TaskPromise::unhandled_exception() noexcept {
    try {
        throw;
    } catch (const OperationCanceledException&) {
        _state->SetFailure(std::current_exception(), TaskState::Status::Cancelled);
    } catch (...) {
        _state->SetFailure(std::current_exception());
    }
}

// The coroutine and its parameters are destroyed first: waiting coroutines may rely on that.
void TaskPromise::Finish(std::coroutine_handle<> coroutine, TaskPromise& promise) noexcept {
    TaskState* state = std::exchange(promise._state, nullptr);
    coroutine.destroy();
    state->End();
    state->ReleaseSource();
}

AggregateException Task<void>::AllFailures() const { return State().AllFailures(); }

void Task<void>::RaiseNoTask() { throw NullReferenceException("There is no task."); }

} // namespace Qz
