#pragma once
// What the tests of the client share: an engine that is this thread, and a recording of what is logged.
#include "client/frame/IEngineUtils.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "runtime/tasks/Delay.h"
#include "runtime/tasks/SynchronizationContext.h"
#include "runtime/time/ManualClock.h"

#include <gmock/gmock.h>

namespace Qz::DeferredClient::Testing {

using Log = std::vector<std::string>;

class TestEngine final : public Object, public IEngineAsyncUtils {
public:
    std::thread::id EngineThreadID() const override { return _thread; }
    void Run(const std::function<void()>& work) override { work(); }
    RoutineId StartRoutine(Routine routine) override { return routines.Start(std::move(routine)); }
    void StopRoutine(RoutineId routine) override { routines.Stop(routine); }
    SynchronizationContext& EngineSynchronizationContext() override { return context; }
    Task<> ScaledDelay(TimeSpan delay) override { return Delay(clock, delay); }

    ManualClock clock;
    SynchronizationContext context;
    RoutineHost routines{clock};

private:
    const std::thread::id _thread = std::this_thread::get_id();
};

// The messages of a test, the oldest first.
class LogWatch {
public:
    explicit LogWatch(Core::LoggingLevel level = Core::LoggingLevel::Warning)
        : _buffer(New<Utils::BufferedChannelLogger>(level)), _previous(Core::QzLogger::DefaultLogger) {
        Core::QzLogger::DefaultLogger = _buffer;
    }
    ~LogWatch() { Core::QzLogger::DefaultLogger = _previous; }

    Log Messages() const {
        Log messages;
        _buffer->Foreach([&](const Utils::BufferedChannelLogger::Entry& entry) { messages.push_back(entry.Message); });
        return messages;
    }

private:
    Ref<Utils::BufferedChannelLogger> _buffer;
    Ref<Core::IChannelLogger> _previous;
};

} // namespace Qz::DeferredClient::Testing
