#pragma once
// A call that a clock is to make.
//
//     if (timer.Cancel()) …                  // false: the call was made before
//     timer.RunNow();                        // makes it here and now, unless it was made before
//
// A Timer stays valid when its clock is gone. Calls that are never made are destroyed with the clock.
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
