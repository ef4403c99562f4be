#pragma once
// Shows a model's tip (IHasTapTip) while the player holds a finger on an element with a TapTipTrigger:
//
//     bool ResourceModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
//         return ShowOrHideTapTip(*this, *_actions, actionName, params) || …
#include "screens/ui/taptips/TapTips.h"

namespace Brackwen::Client {

// Handles the actions that show or hide a tip. Returns false for any other action.
inline bool ShowOrHideTapTip(ModelBase& model, UIActionRegistry& registry, const std::string& actionName,
                             const ActionParams& params) {
    const bool isHeld = actionName == "tap_tip_triggered";
    if (!isHeld && actionName != "tap_tip_released") return false;
    PassOnTapTip(registry, isHeld ? "tap_tip" : "release_tap_tip", model, params);
    return true;
}

} // namespace Brackwen::Client
