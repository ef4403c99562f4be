#pragma once
// Queues toasts: short notices at the top of the screen about a level, a quest or new mail. Any feature can queue a
// toast. A ToasterStack on the screen shows them.
//
//     toasts->QueueToaster({.title = "Level 12", .message = "You have won 500 chips!", .iconName = "icons/star"});
//     toasts->QueueToaster({…, .key = quest, .onClick = [=] { quests->Open(quest); }});   // replaces the quest's toast
//     toasts->PauseToasters(RefTo(this));                  // until this dialog is destroyed or …
//     toasts->ResumeToasters(RefTo(this));
#include "content/IProtoResolver.h"
#include "game/MetaSimulation.h"
#include "screens/EngineNames.h"
#include "simulation/ISimulationProvider.h"

#include <deque>

namespace Brackwen::Client {

struct ToasterData {
    std::string title, message;
    std::string iconName, backingName; // paths of pictures; may be empty
    Ref<Object> key;                   // a new toast replaces a queued one with the same key; may be null
    std::function<void()> onClick;     // may be empty
};

class ToasterManager final : public Object {
public:
    static void Describe(DescriptionOf<ToasterManager>& type);

    // Ignores the toast if the player is still too new to get toasts (ProtoMiscellaneous::ShowToasters).
    void QueueToaster(ToasterData data);
    bool IsToasterQueued(const Ref<Object>& key) const { return GetQueuedData(key); }
    const ToasterData* GetQueuedData(const Ref<Object>& key) const;
    void Drop(const Ref<Object>& key); // removes the toast if it is still queued

    // Several objects can pause the toasts, such as a round and the dialogs over it. Toasts stay paused until each of
    // these objects has resumed them or is destroyed.
    void PauseToasters(const Ref<Object>& owner);
    void ResumeToasters(const Ref<Object>& owner);
    bool IsPaused() const;

    bool HasNext() const noexcept { return !_queue.empty(); }
    std::optional<ToasterData> TakeNext(); // empty if no toast is queued
    void PutBack(ToasterData data);        // for toasts that the player had no time to read
    void Clear() { _queue.clear(); }

private:
    bool AreToastersUnlocked() const;

    std::deque<ToasterData> _queue;
    std::vector<WeakRef<Object>> _pausers; // objects that have paused the toasts
    Ref<IProtoResolver> _protoResolver;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
};

} // namespace Brackwen::Client
