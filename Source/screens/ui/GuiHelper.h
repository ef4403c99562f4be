#pragma once
// Numbers, times and costs as labels show them.
//
//     GetOrdinalNumberString(22)                                  // "22nd"
//     GetFriendlyTimeString(TimeSpan::FromHours(76), true, 2)     // "3d 4h"
//     GetDigitalTimeString(TimeSpan::FromSeconds(63))             // "1:03"
//     GetCostsString(costs, ' ')                                  // each with the picture of its resource
#include "content/Names.h"
#include "runtime/time/TimeSpan.h"
#include "simulation/commands/SpendableAndAmount.h"

#include <string>

namespace Brackwen::Client::UI::GuiHelper {

std::string GetOrdinalNumberString(int32_t value);

// So many fields of days, hours, minutes and seconds at most, from the largest that isn't zero. Parts of a second count
// as a whole one. Without seconds there are three fields at most.
std::string GetFriendlyTimeString(TimeSpan span, bool showSeconds, int32_t targetFields);
std::string GetFriendlyTimeString(int32_t days, int32_t hours, int32_t mins, int32_t seconds);

std::string GetDigitalTimeString(TimeSpan span); // of the minutes within the hour

// Leaves out what isn't a resource of the player.
std::string GetCostsString(std::span<const SpendableAndAmount> costs, char delimiter);

// Where the picture of that name is: names below "UI/" say it themselves.
std::string GetAssetName(const std::string& name, const std::string& basePath, const std::string& defaultName,
                         const std::string& overrideDefault = {});

} // namespace Brackwen::Client::UI::GuiHelper
