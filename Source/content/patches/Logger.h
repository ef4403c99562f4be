#pragma once
// Logs messages about content patches on the channel "DCC", with markup that colors them in consoles.
//
//     Logger::Log(Format("Patched DCC version {0} successfully", hash));
//     Logger::Log("Tracking", Logger::ELogColor::Cyan);
//     Logger::LogError("Failed to patch");
#include <cstdint>
#include <string_view>

namespace DCC::Shared::Logger {

enum class ELogColor : int32_t { White, Cyan, Magenta, Red };

void Log(std::string_view content, ELogColor color = ELogColor::White); // red messages are logged as errors
void LogError(std::string_view content);

} // namespace DCC::Shared::Logger
