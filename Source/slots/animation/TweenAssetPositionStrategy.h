#pragma once
// Moves an object by an offset and back again.
//
//     "Lamp": {"Type": "TweenAssetPositionStrategy", "Tags": {"TweenObject": "Lamp"},
//              "MetaData": {"Duration": 0.5, "ToPositionOffset": "0,40,0"}}
//     "wait Lamp Init", "wait Lamp Play", "wait Lamp ResetPosition"
//
// A TweenAssetToReelPositionStrategy moves the object's parent to the first reel on which the reply reveals a symbol:
//
//     "wait Curtain PlayToRevealOutcomePosition"
#include "slots/model/SymbolModels.h"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class TweenAssetPositionStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<TweenAssetPositionStrategy>& type);

    Routine Init(); // stores the object's position for ResetPosition
    Routine Play(); // moves the object from its current position
    Routine ResetPosition();
    Routine Clear() { co_await NextFrame(); }
    virtual Routine PlayToRevealOutcomePosition(Words) { co_await NextFrame(); }

    Handle<SceneObject> TweenObject;
    float Duration = 0; // 0: immediately
    Vec3 ToPositionOffset;

protected:
    bool HasObject(const char* method) const;

private:
    Vec3 _initialPosition;
};

class TweenAssetToReelPositionStrategy final : public TweenAssetPositionStrategy {
public:
    static void Describe(DescriptionOf<TweenAssetToReelPositionStrategy>& type);
    Routine PlayToRevealOutcomePosition(Words words) override;

private:
    Handle<ReelSetStrategy> ReelSet;
};

} // namespace ZodaDerira2::Strategies
