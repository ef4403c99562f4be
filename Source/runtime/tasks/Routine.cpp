#include "runtime/tasks/Routine.h"

#include "runtime/time/Clock.h"

namespace Qz {

std::coroutine_handle<> Routine::Prepare(RoutineProgress& progress, std::coroutine_handle<> caller) noexcept {
    _coroutine.promise()._progress = &progress;
    _coroutine.promise()._caller = caller ? caller : std::noop_coroutine();
    return _coroutine;
}

const std::exception_ptr& Routine::Failure() const noexcept { return _coroutine.promise()._failure; }

Routine::promise_type::Pause Routine::promise_type::await_transform(TimeSpan span) {
    return await_transform(RoutineWait{.until = _progress->clock.Elapsed() + span});
}

} // namespace Qz
