#include "slots/controls/elements/BaseRoundelStrategy.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BaseRoundelStrategy, AViewStrategy,
            (BundleName, RoundelAssetPath, RoundelIconPath, RoundelEffectPath, RoundelIconOffSet,
             AttachToAnchorStrategy),
            (Init, Clear, Lock, Unlock, ResetAccumulator))

Routine BaseRoundelStrategy::Init() {
    Ref<SceneObject> roundel, part;
    if (AttachToAnchorStrategy)
        co_await AttachToAnchorStrategy->BuildControl(Owner().Name, BundleName, RoundelAssetPath, roundel);
    if (!roundel) co_return;
    _roundel = roundel.Get();
    for (const std::string& path : {RoundelIconPath, RoundelEffectPath})
        if (!path.empty())
            co_await BuildSceneObject(Game(), BundleName, path, part,
                                      {.parent = roundel.Get(), .offset = RoundelIconOffSet});
    if (auto* button = roundel->GetBelow<BaseButton>())
        button->ButtonPressedEvent.Add({this, &BaseRoundelStrategy::OnPressed});
}

Routine BaseRoundelStrategy::Clear() {
    if (_roundel) GetWorld().Destroy(*_roundel);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
