#pragma once
// Strategies that let sequences place, move, scale, fade, show and hide objects.
//
//     "Move": {"Type": "MoveAssetStrategy", "Tags": {"MoveAssets": ["Coin"], "MoveToLocations": ["Left", "Right"]}}
//     "wait Move Set 0", "wait Move Do 0.5 1 0 QuadOut 0.2"      seconds, to, from, curve, delay
//     YieldIEnum(Move:MoveToTargetLocation(1, 0.5, "QuadOut"))   in scripts: moves only the first object
//     "wait Size Set 0", "wait Size Do 0.5 1.2"                  a ScaleAssetStrategy: scales instead of locations
//     "wait Shade FadeEvent 0 1 0.3"                             a FadeSpriteRendererStrategy
//     "wait Lamps Activate", "wait Lamps Deactivate"             an ActivateAssetStrategy
//
// The default curve is BackOut, which slightly overshoots the target. Unknown curve names are treated as Linear.
#include "slots/scene/SceneObjects.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class MoveAssetStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<MoveAssetStrategy>& type);

private:
    Routine Set(Words words);
    Routine Do(Words words);
    Ref<PendingRoutine> MoveToTargetLocation(int32_t location, float seconds, const std::string& easeType);
    Routine MoveFirstObject(Ref<MoveAssetStrategy> self, int32_t location, float seconds, SlotEaseType ease);
    const SceneObject* Location(int32_t index) const; // null if there is no such location

    std::vector<Handle<SceneObject>> MoveAssets, MoveToLocations;
};

class ScaleAssetStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ScaleAssetStrategy>& type);

private:
    Routine Set(Words words);
    Routine Do(Words words);

    std::vector<Handle<SceneObject>> ScaleAssets;
};

class FadeSpriteRendererStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<FadeSpriteRendererStrategy>& type);

private:
    Routine FadeEvent(Words words); // from, to, seconds

    Handle<SceneObject> FadeObject;
};

class ActivateAssetStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ActivateAssetStrategy>& type);

private:
    Routine Activate() { return SetAll(true); }
    Routine Deactivate() { return SetAll(false); }
    Routine SetAll(bool isActive);

    std::vector<Handle<SceneObject>> ActivateAssets;
};

} // namespace ZodaDerira2::Strategies
