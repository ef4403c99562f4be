#pragma once
// An exception that combines several failures, for example those of tasks that ran in parallel.
//
//     AggregateException all = task.AllFailures();
//     for (const std::exception_ptr& failure : all.Failures()) Report(failure);
#include "runtime/Exception.h"

#include <vector>

namespace Qz {

class AggregateException : public Exception {
public:
    explicit AggregateException(std::vector<std::exception_ptr> failures); // the first one becomes the Cause()
    const std::vector<std::exception_ptr>& Failures() const noexcept { return _failures; }

private:
    std::vector<std::exception_ptr> _failures;
};

} // namespace Qz
