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

// Without a target for what can't fly. `flight` is for rewards that fly in a way of their own.
Ref<LootVomitData> FlyToHUD(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions);
Ref<LootVomitData> FlyToHUD(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions,
                            const Ref<LootVomitData>& flight);

// How rewards fly that the player has just been shown. What isn't one of his resources flies otherwise.
LootVomitType ShowerOf(const GeneratedLoot& loot, LootVomitType otherwise);

// What a command has given the player, with what came in place of stickers and the like that he has too many of.
// Nothing if it was refused: `failed` hears why, or else the log.
Task<std::vector<GeneratedLoot>> DispatchForLoot(MetaServices services, Ref<ISimCommand> command,
                                                 Ref<IFailedPreconditionHandler> failed = {});
// For those who have to know whether it was executed: that is what it gives. `loot` has to live until then.
Task<bool> DispatchForLoot(MetaServices services, Ref<ISimCommand> command, std::vector<GeneratedLoot>& loot,
                           Ref<IFailedPreconditionHandler> failed = {});

} // namespace Brackwen::Client
