#pragma once
// A call that is scheduled on a clock.
//
//     if (timer.Cancel()) …                  // false if the call was already made or cancelled
//     timer.RunNow();                        // makes the call now, unless it was already made or cancelled
//
// A Timer stays valid after its clock is destroyed. Pending calls are destroyed together with the clock.
#include <functional>
#include <memory>

namespace Qz {

class Timer {
public:
    Timer() = default;
    explicit Timer(std::function<void()> call);

    bool Cancel() const;
    bool RunNow() const;

private:
    struct Call;
    std::shared_ptr<Call> _call;
};

} // namespace Qz
