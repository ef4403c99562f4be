#pragma once
// A step of the login. It performs the actual work, advances the loading bar, and reports diagnostics.
//
//     New<LoginStep>(services, [login] { return login->LoadContent(); },
//                    LoginStep::Report{.Timing = "load_proto_data", .Number = ELoginFlowStep::Load_Proto_Data,
//                                    .UsualMilliseconds = 8010});
//
// If `Timing` is set, the step reports the time from the start of the login to its own end. It also sends a warning if
// it takes three times as long as usual, or 18 seconds.
#include "core/injection/Container.h"
#include "runtime/tasks/Cancellation.h"
#include "runtime/time/Clock.h"
#include "session/LoginFlow.h"
#include "session/diagnostics/CrashlyticsDebugger.h"

namespace Brackwen::Client {

class LoginStep final : public SingleTaskBlock, public IAsyncActionBlock {
public:
    using Work = std::function<Task<>()>; // empty if the step only reports something
    struct Report {
        std::string Timing = {};
        ELoginFlowStep Number = ELoginFlowStep::NA; // identifies the step in crash reports
        int32_t UsualMilliseconds = 1;
    };

    LoginStep(const Ref<Container>& services, Work work, Report report)
        : _services(services), _work(std::move(work)), _report(std::move(report)) {}

    Task<> PerformAsync() override;
    int32_t TotalNumberOfTasks() const override { return _work ? 1 : 0; }

private:
    void WarnIfTooLong(const CancellationToken& cancellation) const;
    void ReportTiming(Container& services) const;

    const WeakRef<Container> _services;
    const Work _work;
    const Report _report;
};

// Measures the time since the login began.
class LoginStopwatch final : public Object {
public:
    explicit LoginStopwatch(Ref<IClock> clock) : _clock(std::move(clock)) {}
    void Start() { // ignores further calls, so that the time includes failed attempts
        if (!_start) _start = _clock->Elapsed();
    }
    TimeSpan Elapsed() const { return _start ? _clock->Elapsed() - *_start : TimeSpan(); }

private:
    const Ref<IClock> _clock;
    std::optional<TimeSpan> _start;
};

} // namespace Brackwen::Client
