#pragma once
// Helpers for the objects in the scenes of slot machines.
//
//     Ref<SceneObject> coin;
//     co_await BuildSceneObject(*this, "fruit", "Prefabs/Coin", coin, {.parent = &reel, .offset = {0, 40, -1}});
//     co_await Fade(*coin, 0.3f, 1, 0);
//     SetAlpha(reel, 0.5f);                                     // with all that is below it
//
// The z of a position is the depth.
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

// Builds a copy of a template. If the template is missing, `built` stays null, and the log says so.
Routine BuildSceneObject(SlotGame& game, std::string bundle, std::string path, Ref<SceneObject>& built,
                         BuildOptions where = {});
Ref<SceneObject> Build(SlotGame& game, const SceneObject& model, const BuildOptions& where = {});
// These copies are destroyed with `owner`, such as a strategy, even if the art around them stays for the next stage.
Routine BuildSceneObject(Component& owner, std::string bundle, std::string path, Ref<SceneObject>& built,
                         BuildOptions where = {});
Ref<SceneObject> Build(Component& owner, const SceneObject& model, const BuildOptions& where = {});
void EndWith(Component& owner, SceneObject& made); // also destroys `made` with `owner`

// Throws if the machine has too many objects, or if `added` (null: a new object) would be nested too deeply below
// `parent`.
void CheckObjectLimits(const SceneObject& parent, const SceneObject* added = nullptr);

Vec3 LocalPosition(const SceneObject& object);
void SetLocalPosition(SceneObject& object, Vec3 position);
Vec3 LocalScale(const SceneObject& object); // z is the scale of the depth
void SetLocalScale(SceneObject& object, Vec3 scale);
void SetLayer(SceneObject& object, int32_t layer); // affects all below it, too
void SetAlpha(SceneObject& object, float alpha);   // affects all below it, too
void SetOwnAlpha(const SceneObject& object, float alpha);

bool CanPlay(const Animator* animator, const std::string& state); // logs a warning if there is no such state
// Plays the state from its beginning. Returns false if it can't.
bool PlayAnimation(Animator* animator, const std::string& state);

// These also end when their object is destroyed.
Routine Fade(SceneObject& object, float seconds, float from, float to);
Routine FadeOwn(SceneObject& object, float seconds, float from, float to); // without the objects below it
Routine TweenLocalScale(SceneObject& object, float seconds, Vec2 from, Vec2 to, SlotEaseType ease);
Routine TweenWholeScale(SceneObject& object, float seconds, Vec3 from, Vec3 to, SlotEaseType ease); // its depth, too
Routine TweenLocalPosition(SceneObject& object, float seconds, Vec3 from, Vec3 to, SlotEaseType ease);
Routine TweenWorldPosition(SceneObject& object, float seconds, Vec3 to, SlotEaseType ease = SlotEaseType::Linear);
// `path` returns the object's place in the world, for values from 0 to 1.
Routine TweenAlong(SceneObject& object, float seconds, std::function<Vec3(float)> path,
                   SlotEaseType ease = SlotEaseType::Linear);

} // namespace ZodaDerira2
