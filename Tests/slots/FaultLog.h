#pragma once
// A FaultLog collects the warnings and errors that are logged during its lifetime.
//
//     const FaultLog faults;
//     …
//     EXPECT_EQ(faults.All(), "");
#include "slots/Names.h"

namespace ZodaDerira2::Testing {

class FaultLog {
public:
    FaultLog() { QzLogger::DefaultLogger = _lines; }
    FaultLog(const FaultLog&) = delete;
    ~FaultLog() { QzLogger::DefaultLogger = _before; }
    const std::string& All() const { return _lines->all; } // one fault per line
    std::string Take() { return std::exchange(_lines->all, {}); }

private:
    struct Lines final : Object, IChannelLogger {
        void Log(std::string_view channel, LoggingLevel level, std::string_view message) override {
            if (level <= LoggingLevel::Warning) (all += message) += '\n';
        }
        void Log(std::string_view channel, LoggingLevel level, std::string_view format, TextArguments args) override {
            Log(channel, level, FormatOrRawWith(InvariantCulture(), format, args));
        }
        std::string all;
    };
    const Ref<IChannelLogger> _before = QzLogger::DefaultLogger;
    const Ref<Lines> _lines = New<Lines>();
};

} // namespace ZodaDerira2::Testing
