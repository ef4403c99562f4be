#include "slots/bonus/symbols/ExpandingSymbolBonusStrategy.h"

#include "slots/model/SymbolModels.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

using namespace ModelStrategies;

QZ_STRATEGY(ExpandingSymbolBonusStrategy, AOverlaySymbolBonusStrategy,
            (ChildrenName, AnimateState, PreAnimationObject, MaxExpansions),
            (OnSpin, CheckAndClean, ActivatePreAnimation))

static std::vector<ReelMultiplier> ExpandedReelsOf(const Ref<OverlayModelStrategy>& reply) {
    return reply ? reply->processedOverlay.ExpandingSymbolOverlay : std::vector<ReelMultiplier>();
}

void ExpandingSymbolBonusStrategy::Init() {
    _coveredReels.Clear();
    _children.clear();
}

// Cleans up, because the next stage may use the same symbols and animations.
void ExpandingSymbolBonusStrategy::Handle_UNLOAD_VIEW_ASSETS() {
    if (OverlayController) CleanUp();
}

void ExpandingSymbolBonusStrategy::ShowBonusSymbol() {
    DeactivateChildren();
    for (const auto& [reel, multiplier] : ExpandedReelsOf(Model<OverlayModelStrategy>())) {
        const auto symbols = OverlayController->ActivateSymbols(reel, SymbolName, {}, true);
        if (multiplier >= 1 && multiplier <= std::ssize(ChildrenName))
            for (auto* symbol : symbols) Grow(*symbol, ChildrenName[static_cast<size_t>(multiplier - 1)]);
        _coveredReels.SetBit(reel);
    }
}

void ExpandingSymbolBonusStrategy::Grow(SlotSymbolStrategy& symbol, const std::string& child) {
    if (SceneObject* object = symbol.SlotSymbolObject->Find(child)) {
        object->SetActive(true);
        _children.emplace_back(object);
    }
    if (!ActiveState.empty()) PlayAnimation(FindAnimator(symbol), ActiveState);
    symbol.State = AnimateState;
    symbol.State2 = IdleState;
}

void ExpandingSymbolBonusStrategy::DeactivateChildren() {
    for (const auto& child : std::exchange(_children, {}))
        if (child) child->SetActive(false);
}

void ExpandingSymbolBonusStrategy::OnSpin() {
    for (const auto& [reel, multiplier] : ExpandedReelsOf(Model<OverlayModelStrategy>()))
        if (multiplier >= MaxExpansions) ClearReel(reel);
}

void ExpandingSymbolBonusStrategy::ClearReel(int32_t reel) {
    AOverlaySymbolBonusStrategy::ClearReel(reel);
    _coveredReels.UnsetBit(reel);
    const auto* animation = PreAnimationOf(reel);
    if (!animation) return;
    animation->Owner().SetActive(false);
    if (animation->AnimationObject) animation->AnimationObject->SetActive(false);
}

void ExpandingSymbolBonusStrategy::CheckAndClean() {
    if (_coveredReels.IsEmpty()) return;
    const auto reply = Model<OverlayModelStrategy>();
    if (!reply) return CleanUp();
    for (int32_t reel = 0; reel < NumberOfReels; ++reel)
        if (_coveredReels.IsSet(reel) && !reply->processedOverlay.ExpandingSymbolReelsEnabled.IsSet(reel))
            ClearReel(reel);
}

void ExpandingSymbolBonusStrategy::CleanUp() {
    DeactivateChildren();
    AOverlaySymbolBonusStrategy::CleanUp();
}

// Returns null for all reels if the list is too short, because it is then meant for a different number of reels.
AnimationControllerStrategy* ExpandingSymbolBonusStrategy::PreAnimationOf(int32_t reel) const {
    const bool hasAll = std::ssize(PreAnimationObject) >= NumberOfReels;
    return hasAll && reel >= 0 && reel < NumberOfReels ? PreAnimationObject[static_cast<size_t>(reel)].Get() : nullptr;
}

Routine ExpandingSymbolBonusStrategy::ActivatePreAnimation(Words words) {
    const auto reply = Model<OverlayModelStrategy>();
    for (const auto& grown : ExpandedReelsOf(reply))
        if (auto* animation = PreAnimationOf(grown.reel)) co_await BeginPreAnimation(animation, words);
    if (reply && words.size() > 1) co_await TimeSpan::FromSeconds(Word(words, 1, 0.0f));
    co_await NextFrame();
}

Routine ExpandingSymbolBonusStrategy::BeginPreAnimation(Handle<AnimationControllerStrategy> animation, Words words) {
    const Handle<SceneObject> object = animation->AnimationObject;
    const auto show = [&](bool isShown) {
        if (!animation) return;
        animation->Owner().SetActive(isShown);
        if (object) object->SetActive(isShown);
    };
    show(false);
    co_await NextFrame();
    show(true);
    if (animation) animation->StartRoutine(animation->Play(words));
}

} // namespace ZodaDerira2::Strategies
