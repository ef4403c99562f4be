#pragma once
// Short notices at the top of the screen: a level, a quest, new mail. Any feature can queue one; a ToasterStack on the
// screen shows them.
//
//     toasts->QueueToaster({.title = "Level 12", .message = "You have won 500 chips!", .iconName = "icons/star"});
//     toasts->QueueToaster({…, .key = quest, .onClick = [=] { quests->Open(quest); }});   // replaces its last one
//     toasts->PauseToasters(RefTo(this));                  // a dialog wants quiet, until it is destroyed or …
//     toasts->ResumeToasters(RefTo(this));
#include "content/IProtoResolver.h"
#include "game/MetaSimulation.h"
#include "screens/EngineNames.h"
#include "simulation/ISimulationProvider.h"

#include <deque>

namespace Brackwen::Client {

struct ToasterData {
    std::string title, message;
    std::string iconName, backingName; // pictures, by their paths; may be empty
    Ref<Object> key;                   // of those that wait with the same key, only the last is shown; may be null
    std::function<void()> onClick;     // may be empty
};

class ToasterManager final : public Object {
public:
    static void Describe(DescriptionOf<ToasterManager>& type);

    // Drops the toast while the player is too new to get any (ProtoMiscellaneous::ShowToasters).
    void QueueToaster(ToasterData data);
    bool IsToasterQueued(const Ref<Object>& key) const { return GetQueuedData(key); }
    const ToasterData* GetQueuedData(const Ref<Object>& key) const;
    void Drop(const Ref<Object>& key); // if it still waits

    // Several objects may want quiet, such as a round and the dialogs over it. It lasts until each of them has resumed
    // the toasts or is destroyed.
    void PauseToasters(const Ref<Object>& owner);
    void ResumeToasters(const Ref<Object>& owner);
    bool IsPaused() const;

    bool HasNext() const noexcept { return !_queue.empty(); }
    std::optional<ToasterData> TakeNext(); // empty if none waits
    void PutBack(ToasterData data);        // the player couldn't read it
    void Clear() { _queue.clear(); }

private:
    bool MayShow() const;

    std::deque<ToasterData> _queue;
    std::vector<WeakRef<Object>> _quiet; // objects that don't want any toasts now
    Ref<IProtoResolver> _protoResolver;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
};

} // namespace Brackwen::Client
