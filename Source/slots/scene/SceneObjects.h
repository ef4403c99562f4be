#pragma once
// Helper functions for the scene objects of slot machines.
//
//     Ref<SceneObject> coin;
//     co_await BuildSceneObject(*this, "fruit", "Prefabs/Coin", coin, {.parent = &reel, .offset = {0, 40, -1}});
//     co_await Fade(*coin, 0.3f, 1, 0);
//     SetAlpha(reel, 0.5f);                                     // including everything below it
//
// The z coordinate of a position is the depth.
#include "engine/animation/Animator.h"
#include "engine/frame/Tweens.h"
#include "slots/game/SlotGame.h"
#include "slots/scene/Anchors.h"
#include "slots/scene/SlotEaseType.h"

namespace ZodaDerira2 {

struct BuildOptions {
    SceneObject* parent = nullptr; // null: the game's view
    std::optional<AnchorLocation> anchor = {};
    Vec3 offset = {};
    std::optional<int32_t> layer = {}; // empty: the template's layer
};

// Creates a copy of a template. If the template doesn't exist, `built` stays null and the failure is logged.
Routine BuildSceneObject(SlotGame& game, std::string bundle, std::string path, Ref<SceneObject>& built,
                         BuildOptions options = {});
Ref<SceneObject> Build(SlotGame& game, const SceneObject& original, const BuildOptions& options = {});
// The next two functions create copies that are destroyed together with `owner`, such as a strategy, even if the
// surrounding art is kept for the next stage.
Routine BuildSceneObject(Component& owner, std::string bundle, std::string path, Ref<SceneObject>& built,
                         BuildOptions options = {});
Ref<SceneObject> Build(Component& owner, const SceneObject& original, const BuildOptions& options = {});
void DestroyWith(Component& owner, SceneObject& made); // destroys `made` when the object of `owner` is destroyed

// Throws if the machine has too many objects, or if `added` would be nested too deeply below `parent`. If `added` is
// null, a single new object is assumed.
void CheckObjectLimits(const SceneObject& parent, const SceneObject* added = nullptr);

Vec3 LocalPosition(const SceneObject& object);
void SetLocalPosition(SceneObject& object, Vec3 position);
Vec3 LocalScale(const SceneObject& object); // z scales the depth
void SetLocalScale(SceneObject& object, Vec3 scale);
void SetLayer(SceneObject& object, int32_t layer); // also affects all objects below it
void SetAlpha(SceneObject& object, float alpha);   // also affects all objects below it
void SetOwnAlpha(const SceneObject& object, float alpha);

bool CanPlay(const Animator* animator, const std::string& state); // logs a warning if there is no such state
// Plays the state from the beginning. Returns false if the state can't be played.
bool PlayAnimation(Animator* animator, const std::string& state);

// The following routines also end if their object is destroyed.
Routine Fade(SceneObject& object, float seconds, float from, float to);
Routine FadeOwn(SceneObject& object, float seconds, float from, float to); // doesn't affect the objects below it
Routine TweenLocalScale(SceneObject& object, float seconds, Vec2 from, Vec2 to, SlotEaseType ease);
Routine TweenWholeScale(SceneObject& object, float seconds, Vec3 from, Vec3 to, SlotEaseType ease); // including depth
Routine TweenLocalPosition(SceneObject& object, float seconds, Vec3 from, Vec3 to, SlotEaseType ease);
Routine TweenWorldPosition(SceneObject& object, float seconds, Vec3 to, SlotEaseType ease = SlotEaseType::Linear);
// `path` returns the object's world position for a progress from 0 to 1.
Routine TweenAlong(SceneObject& object, float seconds, std::function<Vec3(float)> path,
                   SlotEaseType ease = SlotEaseType::Linear);

} // namespace ZodaDerira2
