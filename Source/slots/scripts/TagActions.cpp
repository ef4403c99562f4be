#include "slots/scripts/TagActions.h"

#include "engine/ui/Label.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

void TagActions::Describe(DescriptionOf<TagActions>& type) {
    type.Method("Play", &TagActions::Play, {"tag", "state", "child"}).Defaults({""});
    type.Method("PlayAndWaitForEvent", &TagActions::PlayAndWaitForEvent, {"tag", "state", "event", "callback"})
        .Defaults({nullptr});
    type.Method("SetText", &TagActions::SetText, {"tag", "text", "child"}).Defaults({""});
}

SceneObject* TagActions::Find(const std::string& tag, const std::string& child) const {
    SceneObject* object = _game.Tags.Get(tag);
    return object && !child.empty() ? object->Find(child) : object;
}

void TagActions::Play(const std::string& tag, const std::string& state, const std::string& child) {
    if (const SceneObject* object = Find(tag, child)) PlayAnimation(object->Get<Animator>(), state);
}

Ref<LuaWait> TagActions::PlayAndWaitForEvent(const std::string& tag, const std::string& state, const std::string& event,
                                             const Ref<LuaValue>& callback) {
    SceneObject* object = Find(tag, "");
    return object ? PlayUntilEvent(RefTo(object), state, event, callback) : nullptr;
}

void TagActions::SetText(const std::string& tag, const std::string& text, const std::string& child) {
    const SceneObject* object = Find(tag, child);
    if (auto* label = object ? object->GetBelow<Label>() : nullptr) label->_text = text;
}

} // namespace ZodaDerira2
