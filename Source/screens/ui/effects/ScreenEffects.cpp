#include "screens/ui/effects/ScreenEffects.h"

#include "screens/ui/effects/FlyoffManager.h"
#include "screens/ui/effects/LootVomitTarget.h"

namespace Brackwen::Client {

void InstallScreenEffects(Container& container, const SceneObject& root) {
    if (auto* flyoffs = root.GetBelow<FlyoffManager>()) container.AddInstance<FlyoffManager, IFlyoffs>(RefTo(flyoffs));
    if (auto* rewards = root.GetBelow<LootVomitProvider>()) container.AddInstance(RefTo(rewards));
}

} // namespace Brackwen::Client
