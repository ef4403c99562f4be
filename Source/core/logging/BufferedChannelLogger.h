#pragma once
// Keeps the latest log messages in memory, for error reports.
//
//     auto buffer = New<BufferedChannelLogger>(LoggingLevel::Normal, 128);
//     buffer->Log("Hud", LoggingLevel::Error, "Lost");
//     report = buffer->GetFullLogText(10'000);             // newest first
//     buffer->ReverseForeach([](const BufferedChannelLogger::Entry& entry) { … });
#include "core/logging/ChannelLogger.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Delegate.h"

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace Qz::Utils {

class BufferedChannelLogger : public Object, public IChannelLogger {
public:
    static constexpr int32_t DefaultBufferSize = 128;

    struct Entry {
        std::string Category; // the channel
        LoggingLevel Level;
        std::string Message;
        DateTime Timestamp; // local time

        std::string TimestampText() const; // in the device's time format
    };
    using Callback = std::function<void(const Entry&)>;

    explicit BufferedChannelLogger(LoggingLevel level_ = LoggingLevel::Normal, int32_t bufferSize_ = DefaultBufferSize);

    void Log(std::string_view category, LoggingLevel level, std::string_view message) override;
    void Log(std::string_view category, LoggingLevel level, std::string_view format, TextArguments args) override;

    int32_t BufferSize() const noexcept { return static_cast<int32_t>(_buffer.size()); }
    // Iterate over the entries, from the oldest to the newest or in reverse. Entries logged during the iteration are
    // skipped.
    void Foreach(const Callback& callback) const;
    void ReverseForeach(const Callback& callback) const;
    // Returns the entries as text, newest first, with at most `sizeLimit` characters.
    std::string GetFullLogText(int32_t sizeLimit) const;

    // Handlers are called after each new entry, on the thread that logged it.
    void AddOnWrite(Delegate<void()> handler);
    void RemoveOnWrite(const Delegate<void()>& handler);

    std::atomic<LoggingLevel> Level;

private:
    using EntryPointer = std::shared_ptr<const Entry>;

    void Store(std::string_view category, LoggingLevel level, std::string message);
    std::vector<EntryPointer> Entries() const; // oldest first

    mutable std::mutex _mutex;
    std::vector<EntryPointer> _buffer; // a ring buffer
    size_t _writeIndex = 0;
    std::vector<Delegate<void()>> _onWrite;
};

} // namespace Qz::Utils
