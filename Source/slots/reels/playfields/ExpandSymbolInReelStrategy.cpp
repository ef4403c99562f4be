#include "slots/reels/playfields/ExpandSymbolInReelStrategy.h"

#include "engine/animation/Animator.h"
#include "slots/scene/SceneObjects.h"
#include "slots/strategies/InTurn.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AExpandSymbolInReelSubStrategy, AViewStrategy, (SlotReelStrategies, ValidTriggeringPlayFields),
            (Init, OnStartSpin, OnStopSpin))
QZ_STRATEGY(ExpandSymbolInReelStrategy, AMultiSlotsReelsLockedStrategy,
            (ExpandSymbolName, InitialExpandSymbolInReelSubStrategies, ResolveExpandSymbolInReelSubStrategies), (),
            "PlayfieldTransferList")
QZ_STRATEGY(ExpandSymbolInReelAnimationSubStrategy, AExpandSymbolInReelSubStrategy,
            (ExpandSymbolIndex, ExpandAniamtionName, OffsetAnimationPrefix, ExpandAnimationAudio), (),
            "CompleteAnimationName", "ExpandAnimationController", "PostExpandAnimWaitTime",
            "ExpandAnimationAtPositionList", "AnimationName", "BundleName", "AnimationObjectPath",
            "AnimateSingleSymbolInReel", "DynamicAnimationObjectContainer")
QZ_STRATEGY(ExpandSymbolInReelObjectToggleSubStrategy, AExpandSymbolInReelSubStrategy, (ExpandSceneObjectController),
            ())

Routine ExpandSymbolInReelStrategy::OnStartSpin() {
    _landed.clear();
    co_await InTurn(InitialExpandSymbolInReelSubStrategies, &AExpandSymbolInReelSubStrategy::OnStartSpin);
    co_await InTurn(ResolveExpandSymbolInReelSubStrategies, &AExpandSymbolInReelSubStrategy::OnStartSpin);
}

Routine ExpandSymbolInReelStrategy::OnReelStop(Handle<SlotReelStrategy> reel) {
    const auto symbols = reel->VisibleSymbols();
    const auto found = std::ranges::find_if(symbols, [&](const SlotSymbolStrategy* symbol) {
        return !ExpandSymbolName.empty() && symbol->CurrentSymbolName.find(ExpandSymbolName) != std::string::npos;
    });
    if (found != symbols.end()) _landed.push_back({reel->ReelIndex, static_cast<int32_t>(found - symbols.begin())});

    const auto& playfields = *MultiSlotsReelSetUtilityStrategy;
    if (reel->ReelIndex + 1 != playfields.TotalReelSets() * playfields.TotalReelsPerReelSet())
        co_return co_await NextFrame();
    for (const auto [index, row] : std::vector(_landed))
        co_await InTurn(InitialExpandSymbolInReelSubStrategies, &AExpandSymbolInReelSubStrategy::OnFinalReelStop,
                        MultiSlotsReelSetUtilityStrategy->GetPlayfieldIndexFromReelIndex(index), index, row);
}

Routine AExpandSymbolInReelSubStrategy::OnFinalReelStop(int32_t playfield, int32_t reelIndex, int32_t symbolPosition) {
    if (std::ranges::find(ValidTriggeringPlayFields, playfield) != ValidTriggeringPlayFields.end())
        co_await PlayReelExpand(reelIndex, symbolPosition);
}

static SceneObject* ChildOf(const SceneObject* object, int32_t index) {
    const bool isThere = object && index >= 0 && index < std::ssize(object->Children());
    return isThere ? object->Children()[static_cast<size_t>(index)].Get() : nullptr;
}

Routine ExpandSymbolInReelAnimationSubStrategy::PlayReelExpand(int32_t reelIndex, int32_t symbolPosition) {
    const auto* symbol = SlotReelStrategies.at(static_cast<size_t>(reelIndex))->GetSlotSymbol(symbolPosition);
    const SceneObject* rig = symbol ? ChildOf(symbol->SlotSymbolObject.Get(), ExpandSymbolIndex) : nullptr;
    const SceneObject *moving = ChildOf(rig, 0), *growing = ChildOf(moving, 0);
    auto* offset = growing ? moving->Get<Animator>() : nullptr;
    auto* expansion = growing ? growing->Get<Animator>() : nullptr;
    if (!offset || !expansion) co_return;
    PlayAnimation(expansion, ExpandAniamtionName);
    PlayAnimation(offset, OffsetAnimationPrefix + std::to_string(symbolPosition + 1));
    PlaySound(ExpandAnimationAudio);
}

Routine ExpandSymbolInReelObjectToggleSubStrategy::OnStartSpin() {
    for (const int32_t reel : std::exchange(_shownReels, {})) co_await SetShown(reel, false);
    co_await NextFrame();
}

// Hides the objects, because the next stage may reuse the art.
void ExpandSymbolInReelObjectToggleSubStrategy::Handle_UNLOAD_VIEW_ASSETS() {
    if (std::exchange(_shownReels, {}).empty() || !ExpandSceneObjectController) return;
    for (const auto& object : ExpandSceneObjectController->SceneObjects)
        if (object) object->SetActive(false);
}

Routine ExpandSymbolInReelObjectToggleSubStrategy::PlayReelExpand(int32_t reelIndex, int32_t) {
    if (!ExpandSceneObjectController) co_return;
    _shownReels.push_back(reelIndex);
    co_await SetShown(reelIndex, true);
}

// Shows or hides the object of a reel. Indexes past the end refer to the last object.
Routine ExpandSymbolInReelObjectToggleSubStrategy::SetShown(int32_t reelIndex, bool isShown) {
    const std::string index = std::to_string(reelIndex);
    return ExpandSceneObjectController->SetActive({isShown ? "true" : "false", index, index});
}

} // namespace ZodaDerira2::Strategies
