#include "screens/frame/FrameUpdates.h"

#include "screens/binding/FirstFailure.h"

#include <algorithm>

namespace Brackwen::Client {

template<class T> bool FrameUpdates::CallList<T>::ApplyAdditions() {
    if (added.empty()) return false;
    std::ranges::move(added, std::back_inserter(all));
    added.clear();
    return true;
}

template<class T> void FrameUpdates::CallList<T>::ApplyRemovals() {
    for (const Ref<T>& each : std::exchange(removed, {})) std::erase(all, each);
}

template<class T> void FrameUpdates::CallEach(CallList<T>& list, const auto& call) {
    FirstFailure failure;
    for (const Ref<T>& each : list.all)
        if (!_isStopped) failure.Try([&] { call(*each); });
    list.ApplyRemovals();
    failure.Raise();
}

void FrameUpdates::Update(float seconds) {
    if (_updates.ApplyAdditions())
        std::ranges::stable_sort(_updates.all, std::greater(), [](const auto& each) { return each->Priority(); });
    CallEach(_updates, [seconds](IPerFrameUpdate& each) { each.Update(seconds); });
}

void FrameUpdates::LateUpdate() {
    _lateUpdates.ApplyAdditions();
    CallEach(_lateUpdates, [](IPerFrameLateUpdate& each) { each.LateUpdate(); });
}

} // namespace Brackwen::Client
