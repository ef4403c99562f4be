#include "slots/reels/ReelOverlayAssets.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ReelOverlayAssetToggleSubStrategy, AReelOverlaySubStrategy,
            (AssetEvaluationType, SoundEventNameList, RepeatAudioOnSlamStop, OverlayAssets, OverlayAssetsList), ())
QZ_STRATEGY(ReelOverlayAssetAnimationSubStrategy, AReelOverlaySubStrategy,
            (AnimationControllerStrategy, ShowAnimationName, ResolveAnimationName, HideAnimationName), ())

static void SetAllShown(const Handle<SceneObjectListStrategy>& list, bool isShown) {
    if (!list) return;
    for (const auto& object : list->SceneObjects)
        if (object) object->SetActive(isShown);
}

void ReelOverlayAssetToggleSubStrategy::HideAll() {
    for (const auto& list : OverlayAssetsList) SetAllShown(list, false);
    if (OverlayAssetsList.empty()) SetAllShown(OverlayAssets, false);
}

// Hides the objects, because the next stage may reuse the art without overlays.
void ReelOverlayAssetToggleSubStrategy::Handle_UNLOAD_VIEW_ASSETS() {
    if (PreviousReelLockModel) HideAll();
}

// Shows or hides an overlay. In OverlayAssets, indexes past the end refer to the last object.
void ReelOverlayAssetToggleSubStrategy::SetShown(int32_t asset, bool isShown) {
    if (!OverlayAssetsList.empty()) {
        if (asset >= 0 && asset < std::ssize(OverlayAssetsList))
            SetAllShown(OverlayAssetsList[static_cast<size_t>(asset)], isShown);
        return;
    }
    if (!OverlayAssets || OverlayAssets->SceneObjects.empty()) return;
    const auto& objects = OverlayAssets->SceneObjects;
    const auto last = static_cast<int32_t>(objects.size()) - 1;
    if (const auto& object = objects[static_cast<size_t>(std::clamp(asset, 0, last))]) object->SetActive(isShown);
}

int32_t ReelOverlayAssetToggleSubStrategy::AssetIndexFor(int32_t reel, const ReelColumnLockModelStrategy& locks) const {
    return AssetEvaluationType == "ReelMultiplier" ? locks.GetOverlayReelIndexMultiplier(reel, 0) : reel;
}

void ReelOverlayAssetToggleSubStrategy::PlayCue(int32_t asset) {
    if (_isSilent || asset < 0 || asset >= std::ssize(SoundEventNameList)) return;
    PlaySound(SoundEventNameList[static_cast<size_t>(asset)]);
    _isSilent = !RepeatAudioOnSlamStop;
}

Routine ReelOverlayAssetToggleSubStrategy::Init(Locks locks) {
    HideAll();
    co_await NextFrame();
    co_await Run(locks);
}

Routine ReelOverlayAssetToggleSubStrategy::Run(Locks locks) {
    if (!locks) co_return;
    PreviousReelLockModel = locks;
    int32_t last = -1;
    for (const int32_t reel : ReelsToCover(locks->GetOverlayReels())) {
        const int32_t asset = AssetIndexFor(reel, *locks);
        SetShown(asset, true);
        co_await NextFrame();
        if (!MultiSlotsReelSetUtility || asset != last) PlayCue(asset);
        last = asset;
    }
}

Routine ReelOverlayAssetToggleSubStrategy::Hide() {
    _isSilent = false;
    if (const Locks locks = PreviousReelLockModel)
        for (const int32_t reel : ReelsToCover(locks->GetOverlayReels())) SetShown(AssetIndexFor(reel, *locks), false);
    co_await NextFrame();
}

Routine ReelOverlayAssetToggleSubStrategy::Clear() {
    HideAll();
    co_await NextFrame();
}

Routine ReelOverlayAssetAnimationSubStrategy::PlayAnimation(std::string name, Locks locks) {
    if (!AnimationControllerStrategy || !locks || name.empty()) co_return;
    for (const int32_t reel : ReelsToCover(locks->GetOverlayReels(OutcomeIndexRange))) {
        const std::string index = std::to_string(reel);
        co_await AnimationControllerStrategy->PlayGroup({name, index, index});
    }
}

Routine ReelOverlayAssetAnimationSubStrategy::Run(Locks locks) {
    PreviousReelLockModel = locks;
    _isShown = true;
    return PlayAnimation(ShowAnimationName, std::move(locks));
}

Routine ReelOverlayAssetAnimationSubStrategy::Hide() {
    _isShown = false;
    return PlayAnimation(HideAnimationName, PreviousReelLockModel);
}

void ReelOverlayAssetAnimationSubStrategy::Handle_UNLOAD_VIEW_ASSETS() {
    if (!_isShown || !PreviousReelLockModel || !AnimationControllerStrategy) return;
    const auto& objects = AnimationControllerStrategy->AnimationObjectList;
    for (const int32_t reel : ReelsToCover(PreviousReelLockModel->GetOverlayReels(OutcomeIndexRange)))
        if (const auto* object = reel < std::ssize(objects) ? objects[static_cast<size_t>(reel)].Get() : nullptr)
            ZodaDerira2::PlayAnimation(object->GetBelow<Animator>(), HideAnimationName);
}

Routine ReelOverlayAssetAnimationSubStrategy::Clear() {
    _isShown = false;
    if (AnimationControllerStrategy && !HideAnimationName.empty())
        co_await AnimationControllerStrategy->PlayGroup({HideAnimationName});
}

} // namespace ZodaDerira2::Strategies
