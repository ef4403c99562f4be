#pragma once
// Lets scripts control animators and texts by the tag of their object.
//
//     AnimatorActions.Play("Door", "Open", "Left/Hinge")        -- the animator at that path below the tagged object
//     AnimatorActions.PlayAndWaitForEvent("Door", "Open", "OpenDone")
//     SetTextAction.SetText("Sign", "500")
#include "slots/game/SlotGame.h"
#include "slots/scripts/AnimatorPlay.h"

namespace ZodaDerira2 {

class TagActions final : public Object {
public:
    static void Describe(DescriptionOf<TagActions>& type);
    explicit TagActions(SlotGame& game) : _game(game) {}

private:
    void Play(const std::string& tag, const std::string& state, const std::string& child);
    Ref<LuaWait> PlayAndWaitForEvent(const std::string& tag, const std::string& state, const std::string& event,
                                     const Ref<LuaValue>& callback);
    void SetText(const std::string& tag, const std::string& text, const std::string& child);
    SceneObject* Find(const std::string& tag, const std::string& child) const;

    SlotGame& _game;
};

} // namespace ZodaDerira2
