#include "runtime/tasks/TaskCompletionSource.h"

#include "runtime/Exception.h"

namespace Qz {

bool TaskSource::TrySetFailure(std::exception_ptr failure) const {
    if (!_state->TryClaim()) return false;
    _state->SetFailure(std::move(failure));
    _state->Complete();
    return true;
}

bool TaskSource::TrySetCancelled() const {
    if (!_state->TryClaim()) return false;
    _state->SetFailure(std::make_exception_ptr(OperationCanceledException("The task was canceled.")),
                       TaskState::Status::Cancelled);
    _state->Complete();
    return true;
}

void TaskSource::SetFailures(const AggregateException& failures) const {
    RequireFirst(_state->TryClaim());
    _state->SetFailures(failures);
    _state->Complete();
}

void TaskSource::RequireFirst(bool isFirst) {
    if (!isFirst) throw InvalidOperationException("The task has ended already.");
}

bool TaskCompletionSource<void>::TrySetResult() const {
    if (!_state->TryClaim()) return false;
    _state->Complete();
    return true;
}

Task<> CompletedTask() {
    static const Task<> sCompleted = [] {
        TaskCompletionSource<> source;
        source.SetResult();
        return source.GetTask();
    }();
    return sCompleted;
}

} // namespace Qz
