#pragma once
// Runs other programs, for tools.
//
//     ProcessUtility::RunProcess("/usr/bin/convert", {"in.png", "out.jpg"});          // returns after it has succeeded
//     ProcessUtility::RunProcess(path, args, [](ProcessStatus status, int32_t exitCode) { return _wantsToStop; });
//
// The program's output goes to the console. Its errors, and lines that contain a warning, are collected until it has
// ended, and then go to the error handler, or to the console in colours. Throws if the program ends with an exit code
// other than 0, prints nothing for too long, or is cancelled.
#include "runtime/time/TimeSpan.h"

#include <functional>
#include <string>
#include <vector>

namespace Qz::Core {

enum class ProcessStatus : int32_t { FailedToStart, Canceled, Running, Complete, TimedOut };

// Called repeatedly while the program runs. If it returns true, the program is stopped; what it throws is ignored.
using ProcessProgressCallback = std::function<bool(ProcessStatus status, int32_t exitCode)>;
using ProcessErrorHandler = std::function<void(const std::vector<std::string>& errors)>;

namespace ProcessUtility {

constexpr TimeSpan DefaultTimeout = TimeSpan::FromMilliseconds(120000); // how long a program may print nothing

void RunProcess(const std::string& path, const std::vector<std::string>& args,
                const ProcessProgressCallback& progressCallback = {}, const ProcessErrorHandler& errorHandler = {},
                TimeSpan timeout = DefaultTimeout);

bool IsWarningMessage(std::string_view msg);
void LogErrors(const std::vector<std::string>& errors); // warnings in yellow, the others in red

} // namespace ProcessUtility

} // namespace Qz::Core
