#include "slots/scripts/SceneObjectFace.h"

#include "engine/ui/Label.h"
#include "slots/controls/BaseButton.h"
#include "slots/game/GameApi.h"
#include "slots/scene/SceneObjects.h"
#include "slots/scene/TextFinder.h"
#include "slots/scripts/AnimatorPlay.h"
#include "slots/scripts/ComponentFace.h"
#include "slots/scripts/Globals.h"
#include "slots/scripts/GraphicFaces.h"
#include "slots/scripts/LuaScript.h"
#include "slots/strategies/StrategyController.h"

namespace ZodaDerira2 {

int32_t InstanceIdOf(const Object& object) {
    return static_cast<int32_t>(reinterpret_cast<uintptr_t>(&object) / alignof(std::max_align_t));
}

SceneObject& ObjectOf(EngineObject& part) {
    auto* component = dynamic_cast<Component*>(&part);
    return component ? component->Owner() : dynamic_cast<SceneObject&>(part);
}

void RequireOwnedByMachine(EngineObject& part) {
    const SceneObject& object = ObjectOf(part);
    if (object.Get<GameApi>()) throw InvalidOperationException(object.Name + " isn't the machine's own.");
}

void Destroy(const Ref<EngineObject>& part) {
    if (!part) return;
    RequireOwnedByMachine(*part);
    if (World* world = ObjectOf(*part).GetWorld()) world->Destroy(*part); // assets are freed with their last reference
}

void SetText(const SceneObject& object, const std::string& text) {
    auto& own = const_cast<SceneObject&>(object);
    const bool isAsset = !object.GetWorld(); // scripts may change an asset before they copy it into the machine
    const auto shown = isAsset ? New<LabelTextResolver>()->GetTextDisplay(own)
                               : SlotGame::Of(object).Service<TextFinder>().GetTextDisplay(own);
    if (shown) return shown->SetText(text);
    QzLogger::LogError("LUA", "{0} has no text.", object.Name);
}

namespace {

using Self = Ref<SceneObject>;

template<class T> T& GetRequired(const Self& self) {
    if (T* found = self->Get<T>()) return *found;
    throw InvalidOperationException(Format("{0} has no {1}.", self->Name, TypeOf<T>().Name()));
}

Ref<Component> AddComponent(const Self& self, const std::string& name) {
    const Type* type = FindScriptType(name);
    if (!type || type->IsAbstract() || !type->IsA(TypeOf<Component>())) return {};
    CheckObjectLimits(*self);
    const Ref<Component> added = type->IsA(TypeOf<AViewStrategy>())
                                     ? SlotGame::Of(*self).Service<StrategyController>().Make(*type)
                                     : type->New().As<Ref<Component>>();
    self->Add(added);
    return added;
}

Ref<Component> GetComponent(const Self& self, const std::string& name) {
    const Type* type = FindScriptType(name);
    return type ? RefTo(self->Get(*type)) : nullptr;
}

// Returns nil instead of an empty list.
Value GetComponentsBelow(const Self& self, const std::string& name, bool includeInactive) {
    std::vector<Handle<Component>> found;
    const Type* type = FindScriptType(name);
    for (Component* component : self->GetAllBelow<Component>(includeInactive ? Among::All : Among::Active))
        if (type && component->GetType().IsA(*type)) found.emplace_back(component);
    return found.empty() ? Value() : Value(found);
}

void SetLayers(SceneObject& object, int32_t layer, bool includeInactive) {
    object.Layer = layer;
    for (const auto& child : object.Children())
        if (includeInactive || child->IsActive()) SetLayers(*child, layer, includeInactive);
}

void SetTextColor(const Self& self, const Color& color, const Value&) {
    if (auto* label = self->Get<Label>())
        label->_color = color;
    else
        QzLogger::LogError("LUA", "{0} has no text.", self->Name);
}

void SetTrigger(const Self& self, const std::string& name) {
    auto* animator = self->Get<Animator>();
    if (!animator)
        return QzLogger::LogError("LUA", "AnimationSetTrigger failed: Animator not found in '{0}'", self->Name);
    if (!animator->Controller() || !animator->Controller()->FindParameter(name))
        return QzLogger::LogError("LUA", "AnimationSetTrigger failed: Animator does not have trigger named '{0}'",
                                  name);
    animator->SetTrigger(name);
}

void AddPressedCallback(const Self& self, const Ref<LuaValue>& callback) {
    RequireFunction(callback);
    GetRequired<BaseButton>(self).ButtonPressedEvent.Add(WeakAction<Ref<BaseButton>>{
        self.Get(), [callback](SceneObject& object, Ref<BaseButton>) { callback->Call({RefTo(&object)}); }});
}

} // namespace

void SceneObjectFace::Describe(DescriptionOf<SceneObjectFace>& type) {
    type.Property(
        "Name", [](const Self& self) { return self->Name; },
        [](const Self& self, const std::string& name) { self->Name = name; });
    type.Property(
        "Layer", [](const Self& self) { return self->Layer; },
        [](const Self& self, int32_t layer) { self->Layer = layer; });
    type.Property("ActiveSelf", [](const Self& self) { return self->IsActiveSelf(); });
    type.Property("ActiveInHeirarchy", [](const Self& self) { return self->IsActive(); });
    type.Property("IsStatic", [](const Self&) { return false; });
    type.Property("Transform", [](const Self& self) { return self; });
    type.Property("SceneObject", [](const Self& self) { return self; });
    type.Property("ChildCount", [](const Self& self) { return static_cast<int32_t>(self->Children().size()); });
    DescribeCommonMembers(type);
    DescribePlace(type);
    DescribeMotions(type);

    type.Method("SetActive", [](const Self& self, bool isActive) { self->SetActive(isActive); }, {"self", "isActive"});
    type.Method("SetChildrenActive",
                [](const Self& self, bool isActive) {
                    for (const auto& child : std::vector(self->Children())) child->SetActive(isActive);
                },
                {"self", "isActive"});
    type.Method("Find", [](const Self& self, const std::string& path) { return RefTo(self->Find(path)); },
                {"self", "path"});
    type.Method("GetChild",
                [](const Self& self, int32_t index) -> Self {
                    if (index >= 0 && index < std::ssize(self->Children()))
                        return self->Children()[static_cast<size_t>(index)];
                    QzLogger::LogError("LUA", "Index {0} is out of bounds for GetChild of {1}", index, self->Name);
                    return {};
                },
                {"self", "index"});
    type.Method("SetLocalScale", [](const Self& self, const Vec3& scale) { SetLocalScale(*self, scale); },
                {"self", "scale"});
    type.Method("SetEulerAngles", [](const Self& self, const Vec3& degrees) { SetWorldTurn(*self, degrees); },
                {"self", "degrees"});
    type.Method("SetLayer", [](const Self& self, int32_t layer) { self->Layer = layer; }, {"self", "layer"});
    type.Method("SetLayersOfChildren", [](const Self& self, int32_t layer, bool all) { SetLayers(*self, layer, all); },
                {"self", "layer", "includeInactive"})
        .Defaults({false});
    type.Method("SetTagComponent",
                [](const Self& self, const std::optional<std::string>& tag) {
                    auto* own = self->Get<TagComponent>();
                    if (tag) (own ? *own : self->Add<TagComponent>()).Tag = *tag;
                },
                {"self", "tag"});

    type.Method("GetBehaviour", [](const Self& self) { return RefTo(self->Get<Component>()); }, {"self"});
    type.Method("AddComponent", [](const Self& self, const std::string& name) { AddComponent(self, name); },
                {"self", "type"});
    type.Method("GetComponent", &GetComponent, {"self", "type"});
    type.Method("GetComponentsInChildren", &GetComponentsBelow, {"self", "type", "includeInactive"}).Defaults({false});

    type.Method("AnimationPlay",
                [](const Self& self, const std::string& state) {
                    if (auto& animator = GetRequired<Animator>(self); CanPlay(&animator, state)) animator.Play(state);
                },
                {"self", "state"});
    type.Method("AnimationPlayAndWaitForEvent", &PlayUntilEvent, {"self", "state", "event", "callback"})
        .Defaults({nullptr});
    type.Method("AnimationCrossFade",
                [](const Self& self, const std::string& state, float share) {
                    if (auto& animator = GetRequired<Animator>(self); CanPlay(&animator, state))
                        animator.CrossFade(state, share);
                },
                {"self", "state", "duration"});
    type.Method("AnimationSetTrigger", &SetTrigger, {"self", "trigger"}).Defaults({""});
    type.Method(
        "AnimationSetBool",
        [](const Self& self, const std::string& name, bool value) { GetRequired<Animator>(self).SetBool(name, value); },
        {"self", "name", "value"});
    type.Method("AnimationSetInteger",
                [](const Self& self, const std::string& name, int32_t value) {
                    GetRequired<Animator>(self).SetInteger(name, value);
                },
                {"self", "name", "value"});
    type.Method("AnimationSetFloat",
                [](const Self& self, const std::string& name, float value) {
                    GetRequired<Animator>(self).SetFloat(name, value);
                },
                {"self", "name", "value"});

    type.Method(
        "SetText",
        [](const Self& self, const std::string& text, const Self& target) { SetText(target ? *target : *self, text); },
        {"self", "text", "target"});
    type.Method("SetTextColor", &SetTextColor, {"self", "color", "child"});
    type.Method("SetColor",
                [](const Self& self, const std::string& property, const Color& color) {
                    SetMaterialColor(GetRequired<Graphic>(self), property, color);
                },
                {"self", "property", "color"});
    type.Method("SetButtonEnabled",
                [](const Self& self, bool isEnabled) { GetRequired<BaseButton>(self).SetButtonEnabled(isEnabled); },
                {"self", "isEnabled"});
    type.Method("RegisterButtonPressedCallback", &AddPressedCallback, {"self", "callback"});
    type.Method("UnregisterButtonPressedCallback",
                [](const Self& self) {
                    if (auto* button = self->Get<BaseButton>()) button->ButtonPressedEvent.Clear();
                },
                {"self"});
}

void SceneObjectMaker::Describe(DescriptionOf<SceneObjectMaker>& type) {
    type.Method("__new", &SceneObjectMaker::Make, {"name", "parent", "position", "worldPositionStays"})
        .Defaults({Vec3(), true});
}

Ref<SceneObject> SceneObjectMaker::Make(const std::string& name, const Ref<SceneObject>& parent, const Vec3& position,
                                        bool) { // worldPositionStays has no effect, because the position is given
    SceneObject& under = parent ? *parent : _game.View ? *_game.View : _game.Root();
    CheckObjectLimits(under);
    const auto made = New<SceneObject>();
    made->Name = name;
    SetLocalPosition(*made, position);
    made->SetParent(&under);
    return made;
}

} // namespace ZodaDerira2
