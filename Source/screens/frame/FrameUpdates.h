#pragma once
// Calls the registered parts of the client once per frame: first the updates, by priority, and then the late updates.
//
//     updates->RegisterForUpdate(mainState);          // called from the next frame on
//     updates->RemoveFromUpdate(mainState);           // mainState may be called once more
//
//     updates->Update(world.FrameSeconds());          // called by the boot component
//     updates->LateUpdate();
//     updates->Stop();                                // takes effect immediately, even during an update
#include "content/Names.h"
#include "screens/frame/ClientSystemManager.h"

#include <algorithm>

namespace Brackwen::Client {

using DeferredClient::IFrameUpdateRegistry;
using DeferredClient::IPerFrameLateUpdate;
using DeferredClient::IPerFrameUpdate;

class FrameUpdates final : public Object, public IFrameUpdateRegistry {
public:
    void RegisterForUpdate(const Ref<IPerFrameUpdate>& tickable) override { _updates.Add(tickable); }
    void RegisterForLateUpdate(const Ref<IPerFrameLateUpdate>& tickable) override { _lateUpdates.Add(tickable); }
    void RemoveFromUpdate(const Ref<IPerFrameUpdate>& tickable) override { _updates.Remove(tickable); }
    void RemoveFromLateUpdate(const Ref<IPerFrameLateUpdate>& tickable) override { _lateUpdates.Remove(tickable); }

    // If an object throws, the others are still called. The first exception is rethrown at the end.
    void Update(float seconds);
    void LateUpdate();
    void Stop() noexcept { _isStopped = true; }

private:
    // Additions and removals are deferred, so that the list doesn't change during iteration.
    template<class T> struct CallList {
        std::vector<Ref<T>> all, added, removed;

        void Add(const Ref<T>& tickable) {
            std::erase(removed, tickable);
            if (std::ranges::find(all, tickable) == all.end() && std::ranges::find(added, tickable) == added.end())
                added.push_back(tickable);
        }
        void Remove(const Ref<T>& tickable) {
            std::erase(added, tickable);
            removed.push_back(tickable);
        }
        bool ApplyAdditions();
        void ApplyRemovals();
    };
    template<class T> void CallEach(CallList<T>& list, const auto& call);

    CallList<IPerFrameUpdate> _updates;
    CallList<IPerFrameLateUpdate> _lateUpdates;
    bool _isStopped = false;
};

} // namespace Brackwen::Client
