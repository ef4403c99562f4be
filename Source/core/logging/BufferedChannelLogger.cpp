#include "core/logging/BufferedChannelLogger.h"

#include "core/time/TimeUtils.h"
#include "runtime/text/Culture.h"
#include "runtime/text/Utf.h"

#include <algorithm>
#include <ranges>

namespace Qz::Utils {

std::string BufferedChannelLogger::Entry::TimestampText() const { return TextOf(Timestamp, "T", DeviceCulture()); }

BufferedChannelLogger::BufferedChannelLogger(LoggingLevel level_, int32_t bufferSize_) : Level(level_) {
    if (bufferSize_ < 1) throw ArgumentOutOfRangeException("bufferSize_");
    _buffer.resize(static_cast<size_t>(bufferSize_));
}

void BufferedChannelLogger::Log(std::string_view category, LoggingLevel level, std::string_view message) {
    if (Accepts(Level, level)) Store(category, level, std::string(message));
}

void BufferedChannelLogger::Log(std::string_view category, LoggingLevel level, std::string_view format,
                                TextArguments args) {
    if (Accepts(Level, level)) Store(category, level, FormatOrRawWith(InvariantCulture(), format, args));
}

void BufferedChannelLogger::Store(std::string_view category, LoggingLevel level, std::string message) {
    auto entry = std::make_shared<const Entry>(std::string(category), level, std::move(message), LocalNow());
    std::vector<Delegate<void()>> handlers;
    {
        std::lock_guard lock(_mutex);
        _buffer[_writeIndex].swap(entry); // the old entry is destroyed after the lock is released
        _writeIndex = (_writeIndex + 1) % _buffer.size();
        handlers = _onWrite;
    }
    for (const Delegate<void()>& handler : handlers) handler();
}

std::vector<BufferedChannelLogger::EntryPointer> BufferedChannelLogger::Entries() const {
    std::vector<EntryPointer> entries;
    entries.reserve(_buffer.size());
    std::lock_guard lock(_mutex);
    for (size_t i = 0; i < _buffer.size(); ++i)
        if (const EntryPointer& entry = _buffer[(_writeIndex + i) % _buffer.size()]) entries.push_back(entry);
    return entries;
}

void BufferedChannelLogger::Foreach(const Callback& callback) const {
    for (const EntryPointer& entry : Entries()) callback(*entry);
}

void BufferedChannelLogger::ReverseForeach(const Callback& callback) const {
    const std::vector<EntryPointer> entries = Entries();
    for (const EntryPointer& entry : std::views::reverse(entries)) callback(*entry);
}

std::string BufferedChannelLogger::GetFullLogText(int32_t sizeLimit) const {
    std::string text;
    int32_t left = sizeLimit;
    const std::vector<EntryPointer> entries = Entries();
    for (const EntryPointer& entry : std::views::reverse(entries)) {
        const std::string lines =
            Format("{0} - {1} {2} {3}\n\n", Core::Time::TimeUtils::ToExactString(entry->Timestamp), entry->Level,
                   entry->Category, entry->Message);
        text += CutToUtf16Units(lines, left);
        left -= CountUtf16(lines);
        if (left <= 0) break;
    }
    return text;
}

void BufferedChannelLogger::AddOnWrite(Delegate<void()> handler) {
    std::lock_guard lock(_mutex);
    _onWrite.push_back(std::move(handler));
}

void BufferedChannelLogger::RemoveOnWrite(const Delegate<void()>& handler) {
    std::lock_guard lock(_mutex);
    const auto found = std::find(_onWrite.begin(), _onWrite.end(), handler);
    if (found != _onWrite.end()) _onWrite.erase(found);
}

} // namespace Qz::Utils
