#include "content/patches/Logger.h"

#include "core/logging/QzLogger.h"

namespace DCC::Shared::Logger {

using Qz::Core::QzLogger;

static constexpr std::string_view cChannel = "DCC";

static std::string ColoredMessage(std::string_view color, std::string_view content) {
    return Qz::Format("<color={0}>DCC: {1}</color>", color, content);
}

void Log(std::string_view content, ELogColor color) {
    constexpr std::string_view cColors[] = {"white", "cyan", "magenta"};
    if (color == ELogColor::Red) return LogError(content);
    const auto index = static_cast<size_t>(color);
    QzLogger::LogNormal(cChannel, ColoredMessage(index < std::size(cColors) ? cColors[index] : cColors[0], content));
}

void LogError(std::string_view content) { QzLogger::LogError(cChannel, ColoredMessage("red", content)); }

} // namespace DCC::Shared::Logger
