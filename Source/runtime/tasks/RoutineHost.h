#pragma once
// Runs routines. Once per frame, it resumes those that are due, in the order in which they were started.
//
//     RoutineHost host(gameTime);
//     RoutineId blink = host.Start(Blink(lamp), lamp);    // runs to its first wait; stops once the lamp is destroyed
//     host.Stop(blink);
//     co_await host.WhenEnded(blink);                     // in a routine or task; cancelled if `blink` is stopped
//
//     host.StepFrame();                                   // once per frame
//     host.StepFrameEnd();                                // at the frame's end, for routines that await EndOfFrame()
//
// If a routine throws and nothing waits for it, the failure is reported (see UnseenFailures.h), and the other routines
// continue. Use a host on one thread only. Destroying the host destroys its routines, so a routine must not destroy its
// host.
#include "runtime/objects/Ref.h"
#include "runtime/tasks/Routine.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <memory>
#include <vector>

namespace Qz {

struct RoutineId {
    uint64_t number = 0; // 0: no routine
};

class RoutineHost {
public:
    explicit RoutineHost(const IClock& clock);
    ~RoutineHost();

    // The routine is stopped if its owner is destroyed. Without an owner, it may run until the host is destroyed.
    RoutineId Start(Routine routine, WeakRef<Object> owner = {});
    void Stop(RoutineId id);
    // Stops all routines of an owner. The owner may pass WeakTo(this), even in its destructor.
    void StopAll(const WeakRef<Object>& owner);

    bool IsRunning(RoutineId id) const noexcept { return Find(id); }
    Task<> WhenEnded(RoutineId id);

    void StepFrame() { Step(false); }
    void StepFrameEnd() { Step(true); }

private:
    struct Started;

    Started* Find(RoutineId id) const noexcept;
    Started* FirstFrom(uint64_t number) const noexcept;
    void Step(bool isFrameEnd);
    void Resume(Started& routine);
    void Remove(Started& routine);

    const IClock& _clock;
    uint64_t _lastNumber = 0;
    std::vector<std::unique_ptr<Started>> _started; // sorted by number
};

} // namespace Qz
