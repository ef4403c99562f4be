#include "runtime/tasks/Task.h"

#include "runtime/Exception.h"
#include "runtime/objects/Object.h"
#include "runtime/tasks/AggregateException.h"

namespace Qz {

TaskPromise::TaskPromise(TaskState* state, const Object* object) noexcept
    : _state(state), _keptObject(object && object->Block().TryRetain() ? &object->Block() : nullptr) {}

TaskPromise::~TaskPromise() {
    if (_state) _state->ReleaseSource();
    if (_keptObject) _keptObject->Release();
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

// Destroys the coroutine and its parameters before the task ends, because waiting coroutines may rely on that.
void TaskPromise::Finish(std::coroutine_handle<> coroutine, TaskPromise& promise) noexcept {
    TaskState* state = std::exchange(promise._state, nullptr);
    coroutine.destroy();
    state->Complete();
    state->ReleaseSource();
}

AggregateException Task<void>::AllFailures() const { return State().AllFailures(); }

void Task<void>::RaiseNoTask() { throw NullReferenceException("There is no task."); }

} // namespace Qz
