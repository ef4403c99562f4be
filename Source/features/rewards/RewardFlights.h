#pragma once
// Rewards on their way from a screen to the HUD, whose counters go up when they arrive.
//
//     item->LootVomitModel->Set(FlyToHUD(item->Loot, actions));
#include "features/MetaServices.h"
#include "game/loot/GeneratedLoot.h"
#include "screens/ui/effects/LootVomitData.h"

namespace Brackwen::Client {

// More takes longer, up to a point.
inline float HUDCountSeconds(int32_t amount) { return static_cast<float>(std::min(amount, 10)) * 0.15f; }

// The flight has no target if the reward can't fly. `flight` is for rewards that fly in a special way.
Ref<LootVomitData> FlyToHUD(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions);
Ref<LootVomitData> FlyToHUD(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions,
                            const Ref<LootVomitData>& flight);

// How a reward flies that the player has just been shown. Returns `otherwise` if it isn't one of the player's
// resources.
LootVomitType ShowerOf(const GeneratedLoot& loot, LootVomitType otherwise);

// Runs a command and returns the rewards that it has given the player, including replacements for things that the
// player has too many of, such as stickers. Returns nothing if the command was refused: `failed` is told why, or else
// the log.
Task<std::vector<GeneratedLoot>> DispatchForLoot(MetaServices services, Ref<ISimCommand> command,
                                                 Ref<IFailedPreconditionHandler> failed = {});
// The same, but returns whether the command was executed. `loot` must exist until the task has ended.
Task<bool> DispatchForLoot(MetaServices services, Ref<ISimCommand> command, std::vector<GeneratedLoot>& loot,
                           Ref<IFailedPreconditionHandler> failed = {});

} // namespace Brackwen::Client
