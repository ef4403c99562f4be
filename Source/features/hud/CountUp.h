#pragma once
// Animates a number from one value to another, slowing down towards the end.
//
//     _chips.Start(clock->Elapsed(), 1.5, 5000, 5500);
//     if (_chips.IsRunning()) chips->Set(_chips.At(clock->Elapsed()));         // in each frame; ends at exactly 5500
#include "core/stats/Ease.h"
#include "runtime/time/TimeSpan.h"

#include <algorithm>

namespace Brackwen::Client {

class CountUp {
public:
    bool IsRunning() const noexcept { return _isRunning; }
    void Stop() noexcept { _isRunning = false; }
    void Start(Qz::TimeSpan now, double seconds, int32_t from, int32_t to) {
        *this = {now, seconds, from, to};
        _isRunning = true;
    }

    int32_t At(Qz::TimeSpan now) {
        const double passed = std::clamp((now - _start).TotalSeconds() / _seconds, 0.0, 1.0);
        _isRunning = passed < 1;
        if (!_isRunning) return _to;
        const double difference = static_cast<double>(_to) - _from;
        return static_cast<int32_t>(_from + difference * Qz::Core::Math::Ease::Quadratic::Out(passed));
    }

    CountUp() = default;

private:
    CountUp(Qz::TimeSpan start, double seconds, int32_t from, int32_t to)
        : _start(start), _seconds(seconds), _from(from), _to(to) {}

    Qz::TimeSpan _start;
    double _seconds = 0;
    int32_t _from = 0, _to = 0;
    bool _isRunning = false;
};

} // namespace Brackwen::Client
