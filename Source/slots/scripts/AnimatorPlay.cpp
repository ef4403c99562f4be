#include "slots/scripts/AnimatorPlay.h"

#include "slots/animation/AnimationEvents.h"

namespace ZodaDerira2 {

namespace {

struct Listener final : Object {
    static void Describe(DescriptionOf<Listener>&) {}
    void HandleEvent(std::string event) {
        if (event == awaitedEvent)
            isDone = true;
        else if (!isDone && callback)
            callback->Call({event});
    }
    std::string awaitedEvent;
    Ref<LuaValue> callback;
    bool isDone = false;
};

Routine Play(Handle<Animator> animator, Handle<AnimationEvents> events, std::string state, Ref<Listener> listener) {
    if (!animator || !events || animator->State() == state) co_return;
    if (!animator->HasState(state))
        co_return QzLogger::LogError("LUA", "{0} has no state {1}.", animator->Owner().Name, state);
    events->StringEventListener.Add({listener.Get(), &Listener::HandleEvent});
    animator->Play(state);
    ClipWatch clip(animator.Get(), state);
    do co_await NextFrame();
    while (!listener->isDone && !clip.HasEnded());
    if (!listener->isDone) QzLogger::LogWarning("LUA", "{0} has ended without {1}.", state, listener->awaitedEvent);
}

} // namespace

Ref<LuaWait> PlayUntilEvent(const Ref<SceneObject>& object, const std::string& state, const std::string& event,
                            const Ref<LuaValue>& callback) {
    const auto listener = New<Listener>();
    listener->awaitedEvent = event;
    listener->callback = callback;
    return New<LuaWait>(Play(object->Get<Animator>(), object->Get<AnimationEvents>(), state, listener));
}

} // namespace ZodaDerira2
