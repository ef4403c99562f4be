#pragma once
// Short notices at the top of the screen: a level, a quest, new mail. Whoever has one queues it; a ToasterStack on the
// screen shows them.
//
//     toasts->QueueToaster({.title = "Level 12", .message = "You have won 500 chips!", .iconName = "icons/star"});
//     toasts->QueueToaster({…, .key = quest, .onClick = [=] { quests->Open(quest); }});   // in place of its last one
//     toasts->PauseToasters(RefTo(this));                  // a dialog wants quiet, as long as it lives or until …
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
    Ref<Object> key;                   // of those that wait with the same one, only the last is shown; may be empty
    std::function<void()> onClick;     // may be empty
};

class ToasterManager final : public Object {
public:
    static void Describe(DescriptionOf<ToasterManager>& type);

    // Drops it if the player isn't to see any yet.
    void QueueToaster(ToasterData data);
    bool IsToasterQueued(const Ref<Object>& key) const { return GetQueuedData(key); }
    const ToasterData* GetQueuedData(const Ref<Object>& key) const;

    // A round and the dialogs over it each want quiet for themselves: it lasts until the last of them is through.
    void PauseToasters(const Ref<Object>& owner);
    void ResumeToasters(const Ref<Object>& owner);
    bool IsPaused() const;

    bool HasNext() const noexcept { return !_queue.empty(); }
    std::optional<ToasterData> TakeNext(); // none if nothing waits
    void Clear() { _queue.clear(); }

private:
    bool MayShow() const;

    std::deque<ToasterData> _queue;
    std::vector<WeakRef<Object>> _quiet; // who wants it
    Ref<IProtoResolver> _protoResolver;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
};

} // namespace Brackwen::Client
