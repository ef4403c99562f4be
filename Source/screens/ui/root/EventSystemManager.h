#pragma once
// Blocks all input from the player until all locks are removed. Each lock is identified by an object.
//
//     locks->AddEventSystemSuppressor(RefTo(this));              // immediately
//     locks->RemoveEventSuppressorOnNextFrame(RefTo(this));      // the last request in a frame takes effect
#include "runtime/collections/HashSet.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class EventSystemManager final : public Component {
public:
    static void Describe(DescriptionOf<EventSystemManager>& type);

    void AddEventSystemSuppressor(const Ref<Object>& suppressor);
    void RemoveEventSystemSuppressor(const Ref<Object>& suppressor);
    void AddEventSuppressorOnNextFrame(const Ref<Object>& suppressor) { QueueChange(suppressor, true); }
    void RemoveEventSuppressorOnNextFrame(const Ref<Object>& suppressor) { QueueChange(suppressor, false); }
    void OnNextFrameCall(std::function<void()> callback);

    void Update() override;

private:
    void QueueChange(const Ref<Object>& suppressor, bool isAdded);
    void UpdateInput();

    HashSet<Ref<Object>> _suppressors;
    std::vector<std::pair<Ref<Object>, bool>> _waiting; // true: add the lock; false: remove it
    std::vector<std::function<void()>> _delayedCalls;
};

} // namespace Brackwen::Client
