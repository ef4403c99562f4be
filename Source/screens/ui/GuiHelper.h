#pragma once
// Formats numbers, times and costs for labels.
//
//     GetOrdinalNumberString(22)                                  // "22nd"
//     GetFriendlyTimeString(TimeSpan::FromHours(76), true, 2)     // "3d 4h"
//     GetDigitalTimeString(TimeSpan::FromSeconds(63))             // "1:03"
//     GetCostsString(costs, ' ')                                  // each amount with the icon of its resource
#include "content/Names.h"
#include "runtime/time/TimeSpan.h"
#include "simulation/commands/SpendableAndAmount.h"

#include <string>

namespace Brackwen::Client::UI::GuiHelper {

std::string GetOrdinalNumberString(int32_t value);

// Shows the `targetFields` largest non-zero units among days, hours, minutes and seconds. If there are too few, zero
// units are added. Fractions of a second are rounded up. If `showSeconds` is false, at most three units are shown.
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
