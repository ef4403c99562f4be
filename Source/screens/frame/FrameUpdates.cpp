#include "screens/frame/FrameUpdates.h"

#include "screens/binding/FirstFailure.h"

#include <algorithm>

namespace Brackwen::Client {

template<class T> bool FrameUpdates::Called<T>::Join() {
    if (joining.empty()) return false;
    std::ranges::move(joining, std::back_inserter(all));
    joining.clear();
    return true;
}

template<class T> void FrameUpdates::Called<T>::Leave() {
    for (const Ref<T>& one : std::exchange(leaving, {})) std::erase(all, one);
}

template<class T> void FrameUpdates::Call(Called<T>& called, const auto& call) {
    FirstFailure failure;
    for (const Ref<T>& one : called.all)
        if (!_isStopped) failure.Try([&] { call(*one); });
    called.Leave();
    failure.Raise();
}

void FrameUpdates::Update(float seconds) {
    if (_updated.Join())
        std::ranges::stable_sort(_updated.all, std::greater(), [](const auto& one) { return one->Priority(); });
    Call(_updated, [seconds](IPerFrameUpdate& one) { one.Update(seconds); });
}

void FrameUpdates::LateUpdate() {
    _updatedLate.Join();
    Call(_updatedLate, [](IPerFrameLateUpdate& one) { one.LateUpdate(); });
}

} // namespace Brackwen::Client
