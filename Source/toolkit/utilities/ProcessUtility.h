#pragma once
// Runs external programs. Meant for tools.
//
//     ProcessUtility::RunProcess("/usr/bin/convert", {"in.png", "out.jpg"});          // waits until it has ended
//     ProcessUtility::RunProcess(path, args, [](ProcessStatus status, int32_t exitCode) { return _wantsToStop; });
//
// The program's output is printed to the console. Its errors, and lines that contain a warning, are collected until the
// program has ended. They are then passed to the error handler or, if there is none, printed in colour. Throws if the
// program exits with a code other than 0, prints nothing for too long, or is cancelled.
#include "runtime/time/TimeSpan.h"

#include <functional>
#include <string>
#include <vector>

namespace Qz::Core {

enum class ProcessStatus : int32_t { FailedToStart, Canceled, Running, Complete, TimedOut };

// Called repeatedly while the program runs, and once when it ends. If the callback returns true, the program is
// cancelled. Exceptions thrown by the callback are ignored.
using ProcessProgressCallback = std::function<bool(ProcessStatus status, int32_t exitCode)>;
using ProcessErrorHandler = std::function<void(const std::vector<std::string>& errors)>;

namespace ProcessUtility {

constexpr TimeSpan DefaultTimeout = TimeSpan::FromMilliseconds(120000); // maximum time without output

void RunProcess(const std::string& path, const std::vector<std::string>& args,
                const ProcessProgressCallback& progressCallback = {}, const ProcessErrorHandler& errorHandler = {},
                TimeSpan timeout = DefaultTimeout);

bool IsWarningMessage(std::string_view msg);
void LogErrors(const std::vector<std::string>& errors); // prints warnings in yellow, and other errors in red

} // namespace ProcessUtility

} // namespace Qz::Core
