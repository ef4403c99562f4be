#include "screens/ui/root/EventSystemManager.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "screens/binding/FirstFailure.h"

namespace Brackwen::Client {

QZ_COMPONENT(EventSystemManager, Component)

void EventSystemManager::UpdateInput() { Screen::Of(*this).Input.SetEnabled(_suppressors.IsEmpty()); }

void EventSystemManager::AddEventSystemSuppressor(const Ref<Object>& suppressor) {
    _suppressors.Add(suppressor);
    UpdateInput();
}

void EventSystemManager::RemoveEventSystemSuppressor(const Ref<Object>& suppressor) {
    if (_suppressors.Remove(suppressor)) UpdateInput();
}

void EventSystemManager::QueueChange(const Ref<Object>& suppressor, bool isAdded) {
    if (!suppressor) return;
    std::erase_if(_waiting, [&](const auto& each) { return each.first == suppressor; });
    _waiting.emplace_back(suppressor, isAdded);
}

void EventSystemManager::OnNextFrameCall(std::function<void()> callback) {
    if (callback) _delayedCalls.push_back(std::move(callback));
}

// Adds new locks before removing old ones, so that input isn't briefly unlocked when one lock replaces another.
void EventSystemManager::Update() {
    FirstFailure failure;
    for (const auto& call : std::exchange(_delayedCalls, {})) failure.Try(call);
    const auto waiting = std::exchange(_waiting, {});
    for (const auto& [suppressor, isAdded] : waiting)
        if (isAdded) AddEventSystemSuppressor(suppressor);
    for (const auto& [suppressor, isAdded] : waiting)
        if (!isAdded) RemoveEventSystemSuppressor(suppressor);
    failure.Raise();
}

} // namespace Brackwen::Client
