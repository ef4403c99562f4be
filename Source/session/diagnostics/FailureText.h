#pragma once
// Describes a failure for reports.
//
//     const FailureText text = FailureText::Of(std::current_exception());
//     text.message     // "Brackwen.Client.OutOfSyncException: out of sync"
//     text.trace       // the messages of the failure and all its causes, one per line
#include <exception>
#include <string>

namespace Brackwen::Client {

struct FailureText {
    static FailureText Of(const std::exception_ptr& failure);
    std::string message, trace;
};

} // namespace Brackwen::Client
