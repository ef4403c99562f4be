#include "slots/animation/TweenAssetPositionStrategy.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(TweenAssetPositionStrategy, AViewStrategy, (TweenObject, Duration, ToPositionOffset),
            (Init, Play, ResetPosition, Clear, PlayToRevealOutcomePosition))
QZ_STRATEGY(TweenAssetToReelPositionStrategy, TweenAssetPositionStrategy, (ReelSet), ())

bool TweenAssetPositionStrategy::HasObject(const char* method) const {
    if (!TweenObject) QzLogger::LogError("Slots", "[{0}] Tween Object has no reference", method);
    return !!TweenObject;
}

Routine TweenAssetPositionStrategy::Init() {
    if (!HasObject("Init")) co_return;
    _initialPosition = LocalPosition(*TweenObject);
    co_await NextFrame();
}

Routine TweenAssetPositionStrategy::Play() {
    if (!HasObject("Play")) co_return;
    const Vec3 from = LocalPosition(*TweenObject);
    co_await TweenLocalPosition(*TweenObject, Duration, from, from + ToPositionOffset, SlotEaseType::Linear);
    co_await NextFrame();
}

Routine TweenAssetPositionStrategy::ResetPosition() {
    if (TweenObject) SetLocalPosition(*TweenObject, _initialPosition);
    co_await NextFrame();
}

Routine TweenAssetToReelPositionStrategy::PlayToRevealOutcomePosition(Words) {
    if (!HasObject("PlayWithRevealOutcome")) co_return;
    const auto model = Model<RevealOutcomesModelStrategy>();
    if (!model || !ReelSet || model->PossibleWildFeature.empty()) {
        QzLogger::LogError("Slots", "[{0}] Reveal Outcome Result does not exist.",
                           model ? "ReelPosition" : "PlayWithRevealOutcome");
        co_return;
    }
    const NumberRows& rows = model->PossibleWildFeature[0].PerReelRowIndicesForOverlay;
    const auto reel = std::ranges::find_if(rows, [](const Numbers& revealed) { return !revealed.empty(); });
    const auto index = static_cast<size_t>(reel - rows.begin());
    SceneObject* moved = TweenObject->Parent();
    if (!moved || reel == rows.end() || index >= ReelSet->SlotReelStrategies.size()) co_return;
    Vec3 to = ReelSet->SlotReelStrategies[index]->CenterPosition;
    to.z = TweenObject->WorldPosition().z;
    co_await TweenWorldPosition(*moved, Duration, to);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
