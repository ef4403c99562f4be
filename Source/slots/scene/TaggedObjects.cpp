#include "slots/scene/TaggedObjects.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

SceneObject* SetActiveByTag(SlotGame& game, std::string_view tag, bool isActive) {
    SceneObject* object = game.Tags.Get(tag);
    if (object) object->SetActive(isActive);
    return object;
}

SceneObject* SetParentByTag(SlotGame& game, std::string_view tag, std::string_view parentTag) {
    SceneObject *const object = game.Tags.Get(tag), *const parent = game.Tags.Get(parentTag);
    if (!object || !parent) return nullptr;
    object->SetParent(parent, SIZE_MAX, Keep::WorldPlace);
    return object;
}

SceneObject* SetLayerByTag(SlotGame& game, std::string_view tag, int32_t layer, bool recursive) {
    SceneObject* object = game.Tags.Get(tag);
    if (object && recursive) SetLayer(*object, layer);
    if (object) object->Layer = layer;
    return object;
}

SceneObject* CloneWithTag(SlotGame& game, std::string_view tag, const std::string& newTag) {
    const SceneObject* object = game.Tags.Get(tag);
    if (!object) return nullptr;
    const Ref<SceneObject> copy = object->Instantiate(nullptr);
    auto* own = copy->Get<TagComponent>();
    (own ? *own : copy->Add<TagComponent>()).Tag = newTag;
    copy->SetParent(game.View ? game.View.Get() : &game.Root());
    InitializeArt(*copy);
    return copy.Get();
}

bool AddTag(SceneObject& object, const std::string& tag) {
    if (object.Get<TagComponent>()) return false;
    const auto added = New<TagComponent>();
    added->Tag = tag;
    object.Add(added);
    InitializeArt(object);
    return true;
}

Routine DestroyAfter(Handle<SceneObject> object, float seconds, std::function<void()> callback) {
    co_await TimeSpan::FromSeconds(seconds);
    if (object && object->GetWorld()) object->GetWorld()->Destroy(*object);
    if (callback) callback();
    co_await NextFrame();
}

} // namespace ZodaDerira2
