#include "game/settings/OpenFeatures.h"

#include "content/IProtoResolver.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/minigames/Minigames.h"

namespace Brackwen::Sim::Meta {

void MarkOpenFeaturesSeen(MetaSimulation& sim) {
    if (sim.ShouldShowClubUnlock()) sim.UnlockNavBar(NavBarIds::Clubs);
    const auto misc = sim.ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    if (!misc) return;
    for (const ProtoRef<ProtoMinigame>& minigame : misc->Minigames)
        if (!minigame->FeatureUnlockRequirement ||
            minigame->FeatureUnlockRequirement->CheckRequirements(New<MetaSimContext>(RefTo(&sim))))
            sim.SeenSlotUnlocks[minigame.ProtoID()] = minigame;
}

} // namespace Brackwen::Sim::Meta
