#include "slots/SlotTypes.h"

#include "slots/game/GameApi.h"
#include "slots/model/WagerController.h"
#include "slots/scene/SceneObjects.h"
#include "slots/stages/GameViewController.h"

namespace ZodaDerira2 {

void RegisterSlotTypes() {
    Types::Register({&TypeOf<GameApi>(), &TypeOf<GameViewController>(), &TypeOf<GenericTransitionView>(),
                     &TypeOf<ViewState>(), &TypeOf<TagComponent>(), &TypeOf<CoreEvents>(), &TypeOf<ArtEvent>(),
                     &TypeOf<AnchorLocation>(), &TypeOf<SlotEaseType>(), &TypeOf<eWagerType>()});
    for (const auto& registerTypes :
         {RegisterStrategyTypes, RegisterModelTypes, RegisterNetworkTypes, RegisterReelTypes, RegisterSymbolTypes,
          RegisterWinTypes, RegisterBonusTypes, RegisterControlTypes, RegisterScreenTypes, RegisterSoundTypes,
          RegisterAnimationTypes, RegisterScriptTypes, RegisterEffectTypes})
        registerTypes();
}

} // namespace ZodaDerira2
