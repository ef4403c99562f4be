#pragma once
// A call that a clock will make at some time.
//
//     if (timer.Cancel()) …                  // false: the call was made before
//     timer.RunNow();                        // makes it here and now, unless it was made before
//
// A Timer stays valid after its clock is destroyed. Calls that are never made are destroyed with the clock.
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
