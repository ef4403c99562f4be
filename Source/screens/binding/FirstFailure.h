#pragma once
// Runs all steps even if some of them throw, and rethrows the first exception at the end.
//
//     FirstFailure failure;
//     for (const auto& each : all) failure.Try([&] { each->Update(); });
//     failure.Raise();                     // rethrows the first exception, if any
#include <exception>

namespace Brackwen::Client {

class FirstFailure {
public:
    template<class Step> void Try(const Step& step) {
        try {
            step();
        } catch (...) {
            if (!_failure) _failure = std::current_exception();
        }
    }
    void Raise() const {
        if (_failure) std::rethrow_exception(_failure);
    }

private:
    std::exception_ptr _failure;
};

} // namespace Brackwen::Client
