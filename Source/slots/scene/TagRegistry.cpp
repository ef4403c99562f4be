#include "slots/scene/TagRegistry.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

QZ_COMPONENT(TagComponent, ArtComponent, Tag)

std::vector<SceneObject*> TagRegistry::GetAll(std::string_view tag) const {
    std::vector<SceneObject*> all;
    if (const auto* components = _components.Find(tag))
        for (const auto& component : *components)
            if (component) all.push_back(&component->Owner());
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
    for (const auto& [tag, components] : _components)
        if (GetAll(tag).size() > 1) tags.push_back(tag);
    return tags;
}

void TagRegistry::Add(TagComponent& component) {
    auto& components = _components[component.Tag];
    std::erase_if(components, [](const auto& other) { return !other; });
    const auto isSame = [&](const auto& other) { return &other->Owner() == &component.Owner(); };
    if (std::ranges::none_of(components, isSame)) components.emplace_back(&component);
}

void TagComponent::Init() {
    if (Tag.empty()) return ResetInit(); // the component may get a tag later
    SlotGame::Of(*this).Tags.Add(*this);
}

} // namespace ZodaDerira2
