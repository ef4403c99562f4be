#include "slots/scene/ArtComponent.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/strategies/StrategyController.h"

namespace ZodaDerira2 {

QZ_COMPONENT(ArtComponent, Component)

void InitializeArt(const SceneObject& art) {
    for (ArtComponent* component : art.GetAllBelow<ArtComponent>()) component->InitOnce();
    SlotGame::Of(art).Service<StrategyController>().LinkTaggedObjects(art);
}

} // namespace ZodaDerira2
