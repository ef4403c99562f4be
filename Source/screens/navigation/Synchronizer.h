#pragma once
// Runs a callback once several independent steps have completed.
//
//     synchronizer->RegisterSyncEvent("MetaGameState", [this] { OnSubstatesReady(); }, 2);
//     synchronizer->TriggerSyncEvent("MetaGameState");          // called by each step; the second runs the callback
#include "content/Names.h"
#include "core/logging/QzLogger.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Client {

class Synchronizer final : public Object {
public:
    void RegisterSyncEvent(const std::string& name, std::function<void()> callback, int32_t requiredCount) {
        if (!_events.TryAdd(name, {std::move(callback), requiredCount}))
            QzLogger::LogWarning("Synchronizer",
                                 "Tried to register sync event '<b>{0}</b>' which was already registered!", name);
    }

    void TriggerSyncEvent(const std::string& name, int32_t count = 1) {
        SyncEvent* event = _events.Find(name);
        if (!event)
            return QzLogger::LogWarning("Synchronizer",
                                        "Tried to trigger sync event '<b>{0}</b>' which was not yet registered!", name);
        if ((event->missing -= count) > 0) return;
        const auto callback = event->callback;
        _events.Remove(name); // first, because the callback may register the same name again
        callback();
    }

private:
    struct SyncEvent {
        std::function<void()> callback;
        int32_t missing;
    };
    Dictionary<std::string, SyncEvent> _events;
};

} // namespace Brackwen::Client
