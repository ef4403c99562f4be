#pragma once
// Maps tags to the objects in a slot machine's art. Configurations, strategies and scripts find objects by tag.
//
//     {"type": "TagComponent", "Tag": "ReelFrame"}                    // in a template
//     SceneObject* frame = game.Tags.Get("ReelFrame");                // the most recently tagged object, or null
//     game.Tags.GetBelow("Coin", reel);                               // the first match on `reel` or below it
#include "runtime/collections/Dictionary.h"
#include "slots/scene/ArtComponent.h"

namespace ZodaDerira2 {

class TagComponent;

class TagRegistry {
public:
    SceneObject* Get(std::string_view tag) const;
    std::vector<SceneObject*> GetAll(std::string_view tag) const; // in the order in which they were tagged
    SceneObject* GetBelow(std::string_view tag, const SceneObject& parent) const; // may be `parent` itself
    std::vector<std::string> Duplicates() const;                                  // tags that several objects have

    void Add(TagComponent& component);

private:
    Dictionary<std::string, std::vector<Handle<TagComponent>>> _components; // some components may have been destroyed
};

// Tags its object for as long as the component exists.
class TagComponent : public ArtComponent {
public:
    static void Describe(DescriptionOf<TagComponent>& type);

    std::string Tag; // changes after initialization have no effect

protected:
    void Init() override;
};

} // namespace ZodaDerira2
