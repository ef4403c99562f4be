#pragma once
// Locks everything that a player could tap, until all locks are removed. Each lock is identified by an object.
//
//     locks->AddEventSystemSuppressor(RefTo(this));              // immediately
//     locks->RemoveEventSuppressorOnNextFrame(RefTo(this));      // a frame's last request for an object counts
#include "runtime/collections/HashSet.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class EventSystemManager final : public Component {
public:
    static void Describe(DescriptionOf<EventSystemManager>& type);

    void AddEventSystemSuppressor(const Ref<Object>& suppressor);
    void RemoveEventSystemSuppressor(const Ref<Object>& suppressor);
    void AddEventSuppressorOnNextFrame(const Ref<Object>& suppressor) { Queue(suppressor, true); }
    void RemoveEventSuppressorOnNextFrame(const Ref<Object>& suppressor) { Queue(suppressor, false); }
    void OnNextFrameCall(std::function<void()> callback);

    void Update() override;

private:
    void Queue(const Ref<Object>& suppressor, bool isAdded);
    void SwitchInput();

    HashSet<Ref<Object>> _suppressors;
    std::vector<std::pair<Ref<Object>, bool>> _waiting; // true: add the lock; false: remove it
    std::vector<std::function<void()>> _delayedCalls;
};

} // namespace Brackwen::Client
