#pragma once
// One step of the login: its work, its share of the loading bar, and what is reported about it.
//
//     New<LoginStep>(services, [login] { return login->LoadContent(); },
//                    LoginStep::Report{.Timing = "load_proto_data", .Number = ELoginFlowStep::Load_Proto_Data,
//                                    .UsualMilliseconds = 8010});
//
// If it has a `Timing`, its end is reported with the time since the login began, and a warning is sent if it takes
// three times as long as usual, or 18 seconds.
#include "core/injection/Container.h"
#include "runtime/tasks/Cancellation.h"
#include "runtime/time/Clock.h"
#include "session/LoginFlow.h"
#include "session/diagnostics/CrashlyticsDebugger.h"

namespace Brackwen::Client {

class LoginStep final : public SingleTaskBlock, public IAsyncActionBlock {
public:
    using Work = std::function<Task<>()>; // may be empty, for a step that only reports something
    struct Report {
        std::string Timing = {};
        ELoginFlowStep Number = ELoginFlowStep::NA; // its number in the trail of the login
        int32_t UsualMilliseconds = 1;
    };

    LoginStep(const Ref<Container>& services, Work work, Report report)
        : _services(services), _work(std::move(work)), _report(std::move(report)) {}

    Task<> PerformAsync() override;
    int32_t TotalNumberOfTasks() const override { return _work ? 1 : 0; }

private:
    void WarnIfTooLong(const CancellationToken& inTime) const;
    void ReportTiming(Container& services) const;

    const WeakRef<Container> _services;
    const Work _work;
    const Report _report;
};

// Measures the time since the login began.
class LoginStopwatch final : public Object {
public:
    explicit LoginStopwatch(Ref<IClock> clock) : _clock(std::move(clock)) {}
    void Start() { // continues if it is running: a player who tries again has waited all that time
        if (!_start) _start = _clock->Elapsed();
    }
    TimeSpan Elapsed() const { return _start ? _clock->Elapsed() - *_start : TimeSpan(); }

private:
    const Ref<IClock> _clock;
    std::optional<TimeSpan> _start;
};

} // namespace Brackwen::Client
