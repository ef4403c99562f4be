#include "toolkit/utilities/ProcessUtility.h"

#include "runtime/Exception.h"
#include "runtime/text/Strings.h"

#include <chrono>
#include <cstdio>
#include <cstring>

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

extern char** environ;

namespace Qz::Core {

namespace {

using Clock = std::chrono::steady_clock;

constexpr int cPollMilliseconds = 20;
constexpr auto cTimeForLastOutput = std::chrono::seconds(5);

void RaiseIfFailed(int error, const std::string& what) {
    if (error) throw IOException(what + ": " + std::strerror(error));
}

void Print(std::string_view line, const char* color = "") {
    std::printf(*color ? "%s%.*s\x1b[0m\n" : "%s%.*s\n", color, static_cast<int>(line.size()), line.data());
    std::fflush(stdout);
}

// A pipe that receives a program's output.
class Pipe {
public:
    Pipe() { RaiseIfFailed(pipe2(_ends, O_CLOEXEC) ? errno : 0, "A pipe to a program can't be created"); }
    ~Pipe() {
        CloseWriteEnd();
        close(_ends[0]);
    }
    Pipe(const Pipe&) = delete;
    Pipe& operator=(const Pipe&) = delete;

    int ReadEnd() const { return _ends[0]; }
    int WriteEnd() const { return _ends[1]; }
    void CloseWriteEnd() {
        if (_ends[1] >= 0) close(_ends[1]);
        _ends[1] = -1;
    }

    // Reads the available output, and passes each complete line to `action`. At the end of the output, also passes the
    // remaining text, and returns false. Blocks if there is nothing to read.
    template<class Action> bool ReadLines(const Action& action) {
        char buffer[4096];
        const ssize_t count = read(_ends[0], buffer, sizeof buffer);
        if (count < 0 && errno == EINTR) return true;
        if (count > 0) _line.append(buffer, static_cast<size_t>(count));
        size_t start = 0;
        for (size_t end; (end = _line.find('\n', start)) != _line.npos; start = end + 1)
            action(std::string_view(_line).substr(start, end - start));
        _line.erase(0, start);
        if (count > 0) return true;
        action(_line);
        return false;
    }

private:
    int _ends[2];
    std::string _line; // an incomplete line, whose end hasn't been read yet
};

class RunningProcess {
public:
    RunningProcess(const std::string& path, const std::vector<std::string>& args) {
        std::vector<char*> argv{const_cast<char*>(path.c_str())};
        for (const std::string& arg : args) argv.push_back(const_cast<char*>(arg.c_str()));
        argv.push_back(nullptr);

        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, _output.WriteEnd(), STDOUT_FILENO);
        posix_spawn_file_actions_adddup2(&actions, _errors.WriteEnd(), STDERR_FILENO);
        const int error = posix_spawnp(&_id, path.c_str(), &actions, nullptr, argv.data(), environ);
        posix_spawn_file_actions_destroy(&actions);
        RaiseIfFailed(error, path + " can't be started");
        _output.CloseWriteEnd();
        _errors.CloseWriteEnd();
    }
    ~RunningProcess() {
        if (HasExited()) return;
        kill(_id, SIGKILL);
        waitpid(_id, &_status, 0);
    }

    bool HasExited() { return _hasExited = _hasExited || waitpid(_id, &_status, WNOHANG) == _id; }
    int32_t ExitCode() const { return WIFEXITED(_status) ? WEXITSTATUS(_status) : 128 + WTERMSIG(_status); }

    Clock::time_point LastOutput() const { return _lastOutput; }
    std::vector<std::string>& ErrorLines() { return _errorLines; }

    // Waits briefly for output, and handles it. Returns false at the end of the output.
    bool ReadOutput() {
        pollfd waiting[] = {{_outputIsOpen ? _output.ReadEnd() : -1, POLLIN, 0},
                            {_errorsAreOpen ? _errors.ReadEnd() : -1, POLLIN, 0}};
        poll(waiting, 2, cPollMilliseconds);
        if (waiting[0].revents)
            _outputIsOpen = _output.ReadLines(
                [this](std::string_view line) { HandleLine(line, ProcessUtility::IsWarningMessage(line)); });
        if (waiting[1].revents)
            _errorsAreOpen = _errors.ReadLines([this](std::string_view line) { HandleLine(line, true); });
        return _outputIsOpen || _errorsAreOpen;
    }

private:
    void HandleLine(std::string_view line, bool isError) {
        _lastOutput = Clock::now();
        if (line.empty()) return;
        if (isError)
            _errorLines.emplace_back(line);
        else
            Print(line);
    }

    Pipe _output;
    Pipe _errors;
    bool _outputIsOpen = true;
    bool _errorsAreOpen = true;
    pid_t _id = 0;
    int _status = 0;
    bool _hasExited = false;
    Clock::time_point _lastOutput = Clock::now();
    std::vector<std::string> _errorLines;
};

bool Report(const ProcessProgressCallback& callback, ProcessStatus status, int32_t exitCode) {
    try {
        return callback && callback(status, exitCode);
    } catch (...) {
        return false; // exceptions thrown by the callback are ignored
    }
}

std::unique_ptr<RunningProcess> Start(const std::string& path, const std::vector<std::string>& args,
                                      const ProcessProgressCallback& progressCallback) {
    try {
        return std::make_unique<RunningProcess>(path, args);
    } catch (...) {
        Report(progressCallback, ProcessStatus::FailedToStart, 1);
        throw;
    }
}

} // namespace

void ProcessUtility::RunProcess(const std::string& path, const std::vector<std::string>& args,
                                const ProcessProgressCallback& progressCallback,
                                const ProcessErrorHandler& errorHandler, TimeSpan timeout) {
    for (char** variable = environ; *variable; ++variable)
        Print(std::string_view(*variable).substr(0, std::string_view(*variable).find('=')));

    const std::string command = path + " " + Join(args, " ");
    const auto process = Start(path, args, progressCallback);
    while (!process->HasExited()) {
        if (Report(progressCallback, ProcessStatus::Running, 0)) {
            Report(progressCallback, ProcessStatus::Canceled, 0);
            throw OperationCanceledException(command + " was canceled.");
        }
        if (Clock::now() - process->LastOutput() > std::chrono::duration<double>(timeout.TotalSeconds())) {
            Report(progressCallback, ProcessStatus::TimedOut, 1);
            throw TimeoutException(command + " was unresponsive for too long.");
        }
        process->ReadOutput();
    }
    const auto end = Clock::now() + cTimeForLastOutput; // the program's child processes may still print
    while (process->ReadOutput() && Clock::now() < end) {
    }

    try {
        const std::vector<std::string>& errors = process->ErrorLines();
        if (!errors.empty()) {
            if (errorHandler)
                errorHandler(errors);
            else
                LogErrors(errors);
        }
    } catch (...) {
        // Exceptions thrown by the error handler are ignored, because only the program's exit code matters.
    }
    const int32_t exitCode = process->ExitCode();
    Report(progressCallback, ProcessStatus::Complete, exitCode);
    if (exitCode != 0) throw Exception("Error executing " + command);
}

bool ProcessUtility::IsWarningMessage(std::string_view msg) { return ContainsIgnoringCase(msg, "warning"); }

void ProcessUtility::LogErrors(const std::vector<std::string>& errors) {
    for (const std::string& error : errors) Print(error, IsWarningMessage(error) ? "\x1b[33m" : "\x1b[31m");
}

} // namespace Qz::Core
