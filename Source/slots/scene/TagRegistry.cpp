#include "slots/scene/TagRegistry.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

QZ_COMPONENT(TagComponent, ArtComponent, Tag)

std::vector<SceneObject*> TagRegistry::GetAll(std::string_view tag) const {
    std::vector<SceneObject*> all;
    if (const auto* objects = _objects.Find(tag))
        for (const auto& object : *objects)
            if (object) all.push_back(object.Get());
    return all;
}

SceneObject* TagRegistry::Get(std::string_view tag) const {
    const auto all = GetAll(tag);
    return all.empty() ? nullptr : all.back();
}

SceneObject* TagRegistry::GetBelow(std::string_view tag, const SceneObject& parent) const {
    for (SceneObject* object : GetAll(tag))
        if (object->IsBelow(parent)) return object;
    return nullptr;
}

std::vector<std::string> TagRegistry::Duplicates() const {
    std::vector<std::string> tags;
    for (const auto& [tag, objects] : _objects)
        if (GetAll(tag).size() > 1) tags.push_back(tag);
    return tags;
}

void TagRegistry::Add(std::string_view tag, SceneObject& object) {
    auto& objects = _objects[tag];
    std::erase_if(objects, [](const auto& other) { return !other; });
    const auto isSame = [&](const auto& other) { return other.Get() == &object; };
    if (std::ranges::none_of(objects, isSame)) objects.emplace_back(&object);
}

void TagComponent::Init() {
    if (!Tag.empty()) SlotGame::Of(*this).Tags.Add(Tag, Owner());
}

} // namespace ZodaDerira2
