#include "runtime/tasks/RoutineHost.h"

#include "runtime/tasks/UnseenFailures.h"
#include "runtime/time/Clock.h"

#include <algorithm>
#include <optional>

namespace Qz {

struct RoutineHost::Started {
    uint64_t number;
    Routine routine;
    WeakRef<Object> owner;
    RoutineProgress progress;
    std::optional<TaskCompletionSource<>> ended; // empty until something waits for the routine's end
    bool isRunning = false;
    bool isStopped = false;

    bool IsDue(bool isFrameEnd) const {
        const RoutineWait& wait = progress.wait;
        return wait.isForFrameEnd == isFrameEnd && wait.until <= progress.clock.Elapsed() &&
               (!wait.task || wait.task.HasEnded());
    }
};

RoutineHost::RoutineHost(const IClock& clock) : _clock(clock) {}

RoutineHost::~RoutineHost() {
    while (!_started.empty()) { // the destructors of the routines' variables may still use the host
        const std::unique_ptr<Started> last = std::move(_started.back());
        _started.pop_back();
    }
}

RoutineId RoutineHost::Start(Routine routine, WeakRef<Object> owner) {
    const RoutineId id{++_lastNumber};
    auto& started = *_started.emplace_back(new Started{
        .number = id.number, .routine = std::move(routine), .owner = std::move(owner), .progress = {_clock, {}}});
    started.progress.next = started.routine.Prepare(started.progress);
    Resume(started);
    return id;
}

void RoutineHost::Stop(RoutineId id) {
    Started* routine = Find(id);
    if (!routine) return;
    routine->isStopped = true;
    if (!routine->isRunning) Remove(*routine);
}

void RoutineHost::StopAll(const WeakRef<Object>& owner) {
    std::vector<RoutineId> owned;
    for (const auto& routine : _started)
        if (routine->owner == owner) owned.push_back({routine->number});
    for (const RoutineId id : owned) Stop(id);
}

Task<> RoutineHost::WhenEnded(RoutineId id) {
    Started* routine = Find(id);
    if (!routine) return CompletedTask();
    if (!routine->ended) routine->ended.emplace();
    return routine->ended->GetTask();
}

RoutineHost::Started* RoutineHost::Find(RoutineId id) const noexcept {
    Started* routine = FirstFrom(id.number);
    return routine && routine->number == id.number ? routine : nullptr;
}

RoutineHost::Started* RoutineHost::FirstFrom(uint64_t number) const noexcept {
    const auto found = std::ranges::lower_bound(_started, number, {}, &Started::number);
    return found != _started.end() ? found->get() : nullptr;
}

// A resumed routine may start and stop other routines. New routines continue in a later step.
void RoutineHost::Step(bool isFrameEnd) {
    const uint64_t newest = _lastNumber;
    Started* routine = FirstFrom(1);
    while (routine && routine->number <= newest) {
        const uint64_t number = routine->number;
        if (!routine->owner.IsEmpty() && !routine->owner.IsAlive())
            Stop({number});
        else if (!routine->isRunning && routine->IsDue(isFrameEnd))
            Resume(*routine);
        routine = FirstFrom(number + 1);
    }
}

void RoutineHost::Resume(Started& routine) {
    routine.isRunning = true;
    routine.progress.next.resume();
    routine.isRunning = false;
    if (routine.isStopped || routine.routine.HasEnded()) Remove(routine);
}

void RoutineHost::Remove(Started& routine) {
    const auto place = std::ranges::lower_bound(_started, routine.number, {}, &Started::number);
    std::unique_ptr<Started> removed = std::move(*place);
    _started.erase(place);
    const bool hasEnded = removed->routine.HasEnded();
    const std::exception_ptr failure = removed->routine.Failure();
    const std::optional<TaskCompletionSource<>> ended = std::move(removed->ended);
    removed.reset(); // the routine's variables are destroyed before its end is reported
    if (!ended) {
        if (failure) ReportUnseenFailure(failure);
    } else if (failure) {
        ended->SetFailure(failure);
    } else if (hasEnded) {
        ended->SetResult();
    } else {
        ended->SetCancelled();
    }
}

} // namespace Qz
