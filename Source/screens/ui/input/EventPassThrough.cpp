#include "screens/ui/input/EventPassThrough.h"

#include "engine/ui/Screen.h"

namespace Brackwen::Client {

std::vector<SceneObject*> FindCoveredObjects(const SceneObject& current, Vec2 pixel) {
    const Screen* screen = Screen::Find(current);
    std::vector<SceneObject*> hits = screen ? screen->Input.FindAll(pixel) : std::vector<SceneObject*>();
    const auto found = std::ranges::find(hits, &current);
    hits.erase(hits.begin(), found == hits.end() ? found : found + 1);
    return hits;
}

bool ClickThrough(SceneObject& candidate, PointerEvent& event, const std::vector<Handle<SceneObject>>& allowed) {
    const auto isAllowed = [&](const SceneObject& object) {
        return std::ranges::find(allowed, &object, &Handle<SceneObject>::Get) != allowed.end();
    };
    if (auto* panel = candidate.Get<FingerInputPanel>()) {
        auto before = std::exchange(panel->RaycastFilter, isAllowed);
        const bool isTaken = panel->DoTapAt(event.position);
        panel->RaycastFilter = std::move(before);
        if (isTaken) return true;
    }
    if (!allowed.empty() && !isAllowed(candidate)) return false;
    auto* tapped = candidate.Get<IFingersTapHandler>();
    if (tapped && tapped->OnFingersTap(nullptr)) return true;
    if (SceneObject* receiver = FindHandler<IPointerClickHandler>(&candidate))
        NotifyHandlers(*receiver, &IPointerClickHandler::OnPointerClick, event);
    return true;
}

} // namespace Brackwen::Client
