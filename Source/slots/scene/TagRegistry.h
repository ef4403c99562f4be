#pragma once
// The art of a slot machine by tag: configurations, strategies and scripts find objects this way.
//
//     {"type": "TagComponent", "Tag": "ReelFrame"}                    // in a template
//     SceneObject* frame = game.Tags.Get("ReelFrame");                // the last that got the tag, or null
//     game.Tags.GetBelow("Coin", reel);                               // the first one there
#include "runtime/collections/Dictionary.h"
#include "slots/scene/ArtComponent.h"

namespace ZodaDerira2 {

class TagComponent;

class TagRegistry {
public:
    SceneObject* Get(std::string_view tag) const;
    std::vector<SceneObject*> GetAll(std::string_view tag) const;                 // in the order in which they got it
    SceneObject* GetBelow(std::string_view tag, const SceneObject& parent) const; // may be `parent` itself
    std::vector<std::string> Duplicates() const;                                  // tags of several objects

    void Add(TagComponent& component);

private:
    Dictionary<std::string, std::vector<Handle<TagComponent>>> _components; // some may be destroyed
};

// Gives its object a tag for as long as it exists.
class TagComponent : public ArtComponent {
public:
    static void Describe(DescriptionOf<TagComponent>& type);

    std::string Tag; // later changes have no effect

protected:
    void Init() override;
};

} // namespace ZodaDerira2
