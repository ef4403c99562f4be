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

// `targetFields` is how many of days, hours, minutes and seconds are shown: the largest ones that aren't zero, and
// zeros if there are too few. Parts of a second are rounded up. Without seconds there are at most three fields.
std::string GetFriendlyTimeString(TimeSpan span, bool showSeconds, int32_t targetFields);
std::string GetFriendlyTimeString(int32_t days, int32_t hours, int32_t mins, int32_t seconds);

std::string GetDigitalTimeString(TimeSpan span); // only minutes and seconds, without the hours

// Leaves out costs that aren't a Resource.
std::string GetCostsString(std::span<const SpendableAndAmount> costs, char delimiter);

// Returns `basePath` + `name`, or just `name` if it begins with "UI/". If `name` is empty, returns `overrideDefault`,
// or `defaultName` if that is empty, too.
std::string GetAssetName(const std::string& name, const std::string& basePath, const std::string& defaultName,
                         const std::string& overrideDefault = {});

} // namespace Brackwen::Client::UI::GuiHelper
