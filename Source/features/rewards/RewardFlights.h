#pragma once
// Rewards on their way from a screen to the HUD, whose counters go up when they arrive.
//
//     item->LootVomitModel->Set(FlyToHUD(item->Loot, actions));
#include "features/MetaServices.h"
#include "game/loot/GeneratedLoot.h"
#include "screens/ui/effects/LootVomitData.h"

namespace Brackwen::Client {

// Larger amounts take longer, up to 1.5 seconds.
inline float HUDCountSeconds(int32_t amount) { return static_cast<float>(std::min(amount, 10)) * 0.15f; }

// The flight has no target if the reward can't fly. Pass a `flight` if the reward doesn't fly in the usual way.
Ref<LootVomitData> FlyToHUD(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions);
Ref<LootVomitData> FlyToHUD(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions,
                            const Ref<LootVomitData>& flight);

// Returns how a reward flies out of a dialog in which the player has just seen it, or `otherwise` if it isn't one of
// the player's resources.
LootVomitType FlightTypeOf(const GeneratedLoot& loot, LootVomitType otherwise);

// Runs a command and returns the rewards that the player received from it. These include replacements for things that
// the player has too many of, such as stickers. If the command is refused, returns nothing, and passes the reason to
// `failed`, or logs it if `failed` is null.
Task<std::vector<GeneratedLoot>> DispatchForLoot(MetaServices services, Ref<ISimCommand> command,
                                                 Ref<IFailedPreconditionHandler> failed = {});
// The same, but returns whether the command was executed. `loot` must exist until the task has ended.
Task<bool> DispatchForLoot(MetaServices services, Ref<ISimCommand> command, std::vector<GeneratedLoot>& loot,
                           Ref<IFailedPreconditionHandler> failed = {});

} // namespace Brackwen::Client
