#pragma once
// Flights of rewards from a screen to the HUD. The HUD's counters increase when the rewards arrive.
//
//     item->LootVomitModel->Set(FlightToHUD(item->Loot, actions));
#include "features/MetaServices.h"
#include "game/loot/GeneratedLoot.h"
#include "screens/ui/effects/LootVomitData.h"

namespace Brackwen::Client {

// Returns the time that the HUD takes to count up an amount: 0.15 seconds per unit, up to 1.5 seconds.
inline float HUDCountSeconds(int32_t amount) { return static_cast<float>(std::min(amount, 10)) * 0.15f; }

// Returns a flight that updates the HUD when the reward arrives. The flight has no target if the reward can't fly. Pass
// a `flight` to replace the default animation.
Ref<LootVomitData> FlightToHUD(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions);
Ref<LootVomitData> FlightToHUD(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions,
                               const Ref<LootVomitData>& flight);

// Returns the animation of a reward that flies out of a dialog, or `otherwise` if the reward isn't one of the player's
// resources.
LootVomitType FlightTypeOf(const GeneratedLoot& loot, LootVomitType otherwise);

// Updates the HUD after a purchase. The counters of resources in `rewards` are updated when these rewards arrive.
void UpdateHUDAfterPurchase(const MetaServices& services, const std::vector<GeneratedLoot>& rewards);

// Runs a command and returns the rewards that the player received from it. These include replacements for items that
// the player has too many of, such as stickers. If the command is rejected, returns an empty list and passes the reason
// to `failed`, or logs it if `failed` is null.
Task<std::vector<GeneratedLoot>> DispatchForLoot(MetaServices services, Ref<ISimCommand> command,
                                                 Ref<IFailedPreconditionHandler> failed = {});
// Appends the rewards to `loot` and returns whether the command was executed. `loot` must outlive the task.
Task<bool> DispatchForLoot(MetaServices services, Ref<ISimCommand> command, std::vector<GeneratedLoot>& loot,
                           Ref<IFailedPreconditionHandler> failed = {});

} // namespace Brackwen::Client
