#include "slots/scene/SceneObjects.h"

#include "engine/ui/Canvas.h"

namespace ZodaDerira2 {

namespace {

// Tracks the objects that other components of its object have built, and destroys them together with its object.
class BuiltObjects final : public Component {
public:
    static void Describe(DescriptionOf<BuiltObjects>& type) { type.Base<Component>(); }
    void Destroyed() override {
        for (const auto& object : objects)
            if (object) GetWorld().Destroy(*object);
    }
    std::vector<Handle<SceneObject>> objects;
};

} // namespace

void DestroyWith(Component& owner, SceneObject& made) {
    auto* existing = owner.Owner().Get<BuiltObjects>();
    auto& objects = (existing ? *existing : owner.Owner().Add<BuiltObjects>()).objects;
    std::erase_if(objects, [](const auto& object) { return !object; });
    objects.emplace_back(&made);
}

Ref<SceneObject> Build(SlotGame& game, const SceneObject& original, const BuildOptions& options) {
    SceneObject& parent = options.parent ? *options.parent : game.View ? *game.View : game.Root();
    const Ref<SceneObject> made = original.Instantiate(game.GetWorld()); // stays inactive until SetParent() below
    if (options.anchor) AnchorTo(*made, *options.anchor);
    SetLocalPosition(*made, options.offset);
    if (options.layer) SetLayer(*made, *options.layer);
    made->SetParent(&parent);
    InitializeArt(*made);
    return made;
}

Routine BuildSceneObject(SlotGame& game, std::string bundle, std::string path, Ref<SceneObject>& built,
                         BuildOptions options) {
    const Handle<SceneObject> parent = options.parent;
    Ref<SceneObject> original;
    co_await game.GetAsset(bundle, path, original);
    if (original && (parent || !options.parent)) built = Build(game, *original, options);
}

Ref<SceneObject> Build(Component& owner, const SceneObject& original, const BuildOptions& options) {
    const Ref<SceneObject> made = Build(SlotGame::Of(owner), original, options);
    DestroyWith(owner, *made);
    return made;
}

Routine BuildSceneObject(Component& owner, std::string bundle, std::string path, Ref<SceneObject>& built,
                         BuildOptions options) {
    const Handle<Component> builder = &owner;
    const Handle<SceneObject> parent = options.parent;
    Ref<SceneObject> original;
    co_await SlotGame::Of(owner).GetAsset(bundle, path, original);
    if (original && builder && (parent || !options.parent)) built = Build(*builder, *original, options);
}

static int32_t CountAll(const SceneObject& object) {
    auto count = static_cast<int32_t>(1 + object.Components().size());
    for (const auto& child : object.Children()) count += CountAll(*child);
    return count;
}

static int32_t LevelsOf(const SceneObject& object) {
    int32_t below = 0;
    for (const auto& child : object.Children()) below = std::max(below, LevelsOf(*child));
    return below + 1;
}

void CheckObjectLimits(const SceneObject& parent, const SceneObject* added) {
    static constexpr int32_t cMaxObjects = 50'000, cMaxLevels = 100; // typically hundreds of objects and ten levels
    const SceneObject& machine = SlotGame::Of(parent).Root();
    int32_t levels = added ? LevelsOf(*added) : 1;
    for (const SceneObject* above = &parent; above != &machine; above = above->Parent()) ++levels;
    if (levels > cMaxLevels) throw InvalidOperationException("The machine's objects are nested too deeply.");
    if (CountAll(machine) > cMaxObjects) throw InvalidOperationException("The machine has too many objects.");
}

Vec3 LocalPosition(const SceneObject& object) {
    return {object.Place.position.x, object.Place.position.y, object.Place.depth};
}
void SetLocalPosition(SceneObject& object, Vec3 position) {
    object.Place.position = {position.x, position.y};
    object.Place.depth = position.z;
}

void SetLayer(SceneObject& object, int32_t layer) {
    object.Layer = layer;
    for (const auto& child : object.Children()) SetLayer(*child, layer);
}

void SetAlpha(SceneObject& object, float alpha) {
    auto* group = object.Get<CanvasGroup>();
    (group ? *group : object.Add<CanvasGroup>()).Alpha = alpha;
}

void SetOwnAlpha(const SceneObject& object, float alpha) {
    if (auto* graphic = object.Get<Graphic>()) graphic->_color.a = alpha;
}

bool CanPlay(const Animator* animator, const std::string& state) {
    if (!animator || state.empty()) return false;
    const bool can = animator->HasState(state);
    if (!can) QzLogger::LogWarning("Slots", "{0} has no animator state {1}.", animator->Owner().Name, state);
    return can;
}

bool PlayAnimation(Animator* animator, const std::string& state) {
    if (!CanPlay(animator, state)) return false;
    animator->SetEnabled(true);
    animator->Play(state);
    return true;
}

Vec3 LocalScale(const SceneObject& object) {
    return {object.Place.scale.x, object.Place.scale.y, object.Place.depthScale};
}
void SetLocalScale(SceneObject& object, Vec3 scale) {
    object.Place.scale = {scale.x, scale.y};
    object.Place.depthScale = scale.z;
}

// Calls `show` in every frame with the eased progress, from 0 to 1.
static Routine Animate(SceneObject& object, float seconds, SlotEaseType ease,
                       std::function<void(SceneObject&, float)> show) {
    const Handle<SceneObject> target = &object;
    World& world = *object.GetWorld();
    for (float passed = 0; target && passed < seconds; passed += world.FrameSeconds()) {
        show(*target, Evaluate(ease, passed / seconds));
        co_await NextFrame();
    }
    if (target) show(*target, Evaluate(ease, 1));
}

Routine Fade(SceneObject& object, float seconds, float from, float to) {
    return Animate(object, seconds, SlotEaseType::Linear,
                   [=](SceneObject& o, float t) { SetAlpha(o, Lerp(from, to, t)); });
}
Routine FadeOwn(SceneObject& object, float seconds, float from, float to) {
    return Animate(object, seconds, SlotEaseType::Linear,
                   [=](SceneObject& o, float t) { SetOwnAlpha(o, Lerp(from, to, t)); });
}
Routine TweenLocalScale(SceneObject& object, float seconds, Vec2 from, Vec2 to, SlotEaseType ease) {
    return Animate(object, seconds, ease, [=](SceneObject& o, float t) { o.Place.scale = Lerp(from, to, t); });
}
Routine TweenWholeScale(SceneObject& object, float seconds, Vec3 from, Vec3 to, SlotEaseType ease) {
    return Animate(object, seconds, ease, [=](SceneObject& o, float t) { SetLocalScale(o, Lerp(from, to, t)); });
}
Routine TweenLocalPosition(SceneObject& object, float seconds, Vec3 from, Vec3 to, SlotEaseType ease) {
    return Animate(object, seconds, ease, [=](SceneObject& o, float t) { SetLocalPosition(o, Lerp(from, to, t)); });
}
Routine TweenWorldPosition(SceneObject& object, float seconds, Vec3 to, SlotEaseType ease) {
    return TweenAlong(
        object, seconds, [from = object.WorldPosition(), to](float t) { return Lerp(from, to, t); }, ease);
}
Routine TweenAlong(SceneObject& object, float seconds, std::function<Vec3(float)> path, SlotEaseType ease) {
    return Animate(object, seconds, ease,
                   [path = std::move(path)](SceneObject& o, float t) { o.SetWorldPosition(path(t)); });
}

} // namespace ZodaDerira2
