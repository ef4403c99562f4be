#pragma once
// Calls the parts of the client once a frame: first those registered for updates, by priority, and then those for late
// updates.
//
//     updates->RegisterForUpdate(mainState);          // called from the next frame on
//     updates->RemoveFromUpdate(mainState);           // gone in the next frame; in this one it may still be called
//
//     updates->Update(world.FrameSeconds());          // by the boot component
//     updates->LateUpdate();
//     updates->Stop();                                // immediately, also from inside a call
#include "content/Names.h"
#include "screens/frame/ClientSystemManager.h"

#include <algorithm>

namespace Brackwen::Client {

using DeferredClient::IFrameUpdateRegistry;
using DeferredClient::IPerFrameLateUpdate;
using DeferredClient::IPerFrameUpdate;

class FrameUpdates final : public Object, public IFrameUpdateRegistry {
public:
    void RegisterForUpdate(const Ref<IPerFrameUpdate>& tickable) override { _updated.Add(tickable); }
    void RegisterForLateUpdate(const Ref<IPerFrameLateUpdate>& tickable) override { _updatedLate.Add(tickable); }
    void RemoveFromUpdate(const Ref<IPerFrameUpdate>& tickable) override { _updated.Remove(tickable); }
    void RemoveFromLateUpdate(const Ref<IPerFrameLateUpdate>& tickable) override { _updatedLate.Remove(tickable); }

    // If one throws, the others are still called. The first exception is thrown at the end.
    void Update(float seconds);
    void LateUpdate();
    void Stop() noexcept { _isStopped = true; }

private:
    // Additions and removals wait, so that the list doesn't change while its elements are called.
    template<class T> struct Called {
        std::vector<Ref<T>> all, joining, leaving;

        void Add(const Ref<T>& one) {
            std::erase(leaving, one);
            if (std::ranges::find(all, one) == all.end() && std::ranges::find(joining, one) == joining.end())
                joining.push_back(one);
        }
        void Remove(const Ref<T>& one) {
            std::erase(joining, one);
            leaving.push_back(one);
        }
        bool Join();
        void Leave();
    };
    template<class T> void Call(Called<T>& called, const auto& call);

    Called<IPerFrameUpdate> _updated;
    Called<IPerFrameLateUpdate> _updatedLate;
    bool _isStopped = false;
};

} // namespace Brackwen::Client
