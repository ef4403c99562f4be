// The functions of LuaActions for scene objects, assets in bundles, and strategies.
#include "runtime/types/Types.h"
#include "slots/animation/DA2AnimateEvent.h"
#include "slots/scene/SceneObjects.h"
#include "slots/scene/TaggedObjects.h"
#include "slots/scripts/Globals.h"
#include "slots/scripts/LuaActions.h"
#include "slots/scripts/SceneObjectFace.h"
#include "slots/scripts/ScriptPicture.h"
#include "slots/stages/GameViewController.h"

namespace ZodaDerira2 {

void LuaActions::DescribeScene(DescriptionOf<LuaActions>& type) {
    using Self = LuaActions;
    type.Method("GetObjectWithTag", &Self::GetObjectWithTag, {"tag", "child"}).Defaults({""});
    type.Method("GetObjectByTagInParent", &Self::GetObjectByTagInParent, {"tag", "parent"});
    type.Method("LoadAssetFromBundle", &Self::LoadAssetFromBundle, {"bundle", "path", "callback"});
    type.Method("AttachObject", &Self::AttachObject,
                {"bundle", "path", "name", "parent", "position", "useLocal", "callback", "rotation", "scale"})
        .Defaults({Vec3(), true, nullptr, nullptr, nullptr});
    type.Method("CopySceneObject", &Self::CopyTagged, {"tag", "newTag", "parent", "position", "scale"});
    type.Method("CopySceneObject", &Self::CopyObject, {"object", "newTag", "parent", "position"}).Defaults({Vec3()});
    type.Method("DestroyObject", &Self::DestroyObject, {"object", "delay", "callback", "tearsDownEvents"})
        .Defaults({0.0f, nullptr, true});
    type.Method("DestroyEngineObject", &Self::DestroyEngineObject, {"object", "delay", "callback"})
        .Defaults({0.0f, nullptr});
    type.Method("LinkTagsWithExisitingStrategies", &Self::LinkTagsWithExisitingStrategies, {"tags"});
    type.Method("CreateViewStrategy", &Self::CreateViewStrategy, {"name", "type", "shouldOverwrite"}).Defaults({false});
    type.Method("DestroyViewStrategyByName", &Self::DestroyViewStrategyByName, {"name"});
    type.Method("DestroyViewStrategy", &Self::DestroyViewStrategy, {"strategy"});
    type.Method("GetViewStrategy", &Self::GetViewStrategy, {"name"});
}

StageView& LuaActions::View() const {
    auto* view = _game.Root().GetBelow<GameViewController>();
    if (!view) throw InvalidOperationException("The machine shows nothing yet.");
    return *view;
}

SceneObject& LuaActions::ParentOf(const Ref<SceneObject>& wanted) const { return wanted ? *wanted : View().Owner(); }

// Objects.

Ref<SceneObject> LuaActions::GetObjectWithTag(const std::string& tag, const std::string& child) {
    SceneObject* object = _game.Tags.Get(tag);
    return RefTo(object && !child.empty() ? object->Find(child) : object);
}

Ref<SceneObject> LuaActions::GetObjectByTagInParent(const std::string& tag, const Ref<SceneObject>& parent) {
    SceneObject* object = parent ? _game.Tags.GetBelow(tag, *parent) : nullptr;
    if (!object) QzLogger::LogError("LUA", "Object with tag [{0}] not found.", tag);
    return RefTo(object);
}

Ref<SceneObject> LuaActions::CopyTagged(const std::string& tag, const std::string& newTag,
                                        const Ref<SceneObject>& parent, std::optional<Vec3> position,
                                        std::optional<Vec3> scale) {
    SceneObject& under = ParentOf(parent);
    CheckObjectLimits(under, _game.Tags.Get(tag));
    SceneObject* copy = CloneWithTag(_game, tag, newTag);
    if (!copy) {
        QzLogger::LogError("LUA", "Failed to clone object with tag[{0}]", tag);
        return {};
    }
    copy->SetParent(&under, SIZE_MAX, Keep::WorldPlace);
    copy->Name = newTag;
    SetLocalPosition(*copy, position.value_or(Vec3()));
    SetLocalScale(*copy, scale.value_or(Vec3{1, 1, 1}));
    return RefTo(copy);
}

Ref<SceneObject> LuaActions::CopyObject(const Ref<SceneObject>& object, const std::string& newTag,
                                        const Ref<SceneObject>& parent, Vec3 position) {
    if (!object) {
        QzLogger::LogError("LUA", "Failed to instantiate object [nil]");
        return {};
    }
    SceneObject& under = ParentOf(parent);
    CheckObjectLimits(under, object.Get());
    const Ref<SceneObject> copy = object->Instantiate(nullptr);
    copy->Name = newTag;
    if (auto* tag = copy->Get<TagComponent>()) tag->Tag = newTag;
    copy->SetParent(_game.View ? _game.View.Get() : &_game.Root());
    copy->SetParent(&under, SIZE_MAX, Keep::WorldPlace);
    copy->Place.size = object->Place.size; // otherwise, a copy that fills its parent would get the view's size
    SetLocalPosition(*copy, position);
    InitializeArt(*copy);
    return copy;
}

Ref<LuaWait> LuaActions::DestroyObject(const Ref<SceneObject>& object, float delay, const Ref<LuaValue>& callback,
                                       bool tearsDownEvents) {
    const Ref<LuaWait> wait = DestroyEngineObject(object, delay, callback);
    if (object && tearsDownEvents)
        for (DA2AnimateEvent* event : object->GetAllBelow<DA2AnimateEvent>()) event->DestroyFromExternal();
    return wait;
}

Ref<LuaWait> LuaActions::DestroyEngineObject(const Ref<Object>& object, float delay, const Ref<LuaValue>& callback) {
    const auto part = object.As<EngineObject>();
    if (delay <= 0) {
        Destroy(part);
        return {};
    }
    const auto destroy = [](Handle<EngineObject> target, float seconds, Ref<LuaValue> onDone) -> Routine {
        co_await TimeSpan::FromSeconds(seconds);
        Destroy(RefTo(target.Get()));
        if (onDone) onDone->Call();
        co_await NextFrame();
    };
    if (part) RequireOwnedByMachine(*part);
    // The object is destroyed even if the script ends before that.
    return New<LuaWait>(_game.WhenEnded(_game.StartRoutine(destroy(part.Get(), delay, callback))));
}

// Assets.

Ref<LuaWait> LuaActions::LoadAssetFromBundle(const std::string& bundle, const std::string& path,
                                             const Ref<LuaValue>& callback) {
    const auto load = [](SlotGame& game, std::string fromBundle, std::string atPath, Ref<LuaValue> onDone,
                         WeakRef<LuaWait> wait) -> Routine {
        Ref<SceneObject> model;
        Ref<Picture> picture;
        co_await game.GetAsset(fromBundle, atPath, model, true);
        if (!model) co_await game.GetAsset(fromBundle, atPath, picture);
        Value asset;
        if (model) asset = model->Instantiate(game.GetWorld()); // a copy, because the template is shared
        if (picture) asset = ScriptPicture::Of(picture);
        if (const auto waiting = wait.Lock()) waiting->Result = asset;
        if (!asset.IsEmpty() && onDone) onDone->Call({asset});
    };
    const auto wait = New<LuaWait>();
    wait->Action = load(_game, bundle, path, callback, wait);
    return wait;
}

Ref<LuaWait> LuaActions::AttachObject(const std::string& bundle, const std::string& path, const std::string& name,
                                      const Ref<SceneObject>& parent, Vec3 position, bool useLocal,
                                      const Ref<LuaValue>& callback, std::optional<Vec3> rotation,
                                      std::optional<Vec3> scale) {
    CheckObjectLimits(ParentOf(parent));
    const auto place = [=, turn = rotation.value_or(Vec3())](SceneObject& copy) {
        copy.Name = name;
        AddTag(copy, name);
        if (useLocal) {
            SetLocalPosition(copy, position);
            copy.Place.turn = turn;
            if (scale) SetLocalScale(copy, *scale);
        } else {
            copy.SetWorldPosition(position);
            SetWorldTurn(copy, turn);
        }
    };
    const auto build = [](SlotGame& game, std::string fromBundle, std::string atPath, Handle<SceneObject> under,
                          std::function<void(SceneObject&)> prepare, Ref<LuaValue> onDone,
                          WeakRef<LuaWait> wait) -> Routine {
        Ref<SceneObject> copy;
        if (under) co_await BuildSceneObject(game, fromBundle, atPath, copy, {.parent = under.Get()});
        if (!copy) co_return;
        prepare(*copy);
        if (const auto waiting = wait.Lock()) waiting->Result = copy;
        if (onDone) onDone->Call({copy});
    };
    const auto wait = New<LuaWait>();
    wait->Action = build(_game, bundle, path, &ParentOf(parent), place, callback, wait);
    return wait;
}

// Strategies.

void LuaActions::LinkTagsWithExisitingStrategies(const Words& tags) {
    for (const std::string& tag : tags)
        if (const SceneObject* object = _game.Tags.Get(tag))
            _game.Service<StrategyController>().LinkTaggedObjects(*object);
}

Ref<AViewStrategy> LuaActions::CreateViewStrategy(const std::string& name, const std::string& typeName,
                                                  bool shouldOverwrite) {
    StageView& view = View();
    if (const auto* known = view.Strategies().Find(name); known && *known && !shouldOverwrite)
        return RefTo(known->Get());
    const Type* type = Types::Find("ZodaDerira2.Strategies." + typeName);
    if (!type || type->IsAbstract() || !type->IsA(TypeOf<AViewStrategy>())) {
        QzLogger::LogError("LUA", "Failed to create strategy of type [{0}]", typeName);
        return {};
    }
    if (view.Strategies().Contains(name)) DestroyViewStrategyByName(name);
    const Ref<AViewStrategy> strategy = _game.Service<StrategyController>().Make(*type);
    view.AddStrategy(name, *strategy);
    Caller()->SetGlobal(name, strategy);
    return strategy;
}

void LuaActions::DestroyViewStrategyByName(const std::string& name) {
    View().RemoveStrategy(name);
    Caller()->SetGlobal(name, {});
}

void LuaActions::DestroyViewStrategy(const Ref<AViewStrategy>& strategy) {
    Words names;
    for (const auto& [name, known] : View().Strategies())
        if (known.Get() == strategy.Get()) names.push_back(name);
    for (const std::string& name : names) DestroyViewStrategyByName(name);
    Destroy(RefTo(&strategy->Owner())); // needed if the strategy has no name
}

Ref<AViewStrategy> LuaActions::GetViewStrategy(const std::string& name) {
    return RefTo(View().Strategies().At(name).Get());
}

} // namespace ZodaDerira2
