#pragma once
// These classes create panels by name: "Lobby" is created from the template UI/Lobby. BrackwenPanelProvider creates
// screens, BrackwenStackedPanelProvider creates dialogs.
//
//     panels->SetInactiveParent(spare);             // the parent of panels that aren't shown
//     panels->FetchPanel("Lobby", [](BrackwenPanel& panel) { … });
//     panels->ReleasePanel(panel);                  // caches a deactivated panel for reuse
#include "screens/binding/models/IAssetLoader.h"
#include "screens/ui/panels/BrackwenPanel.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"
#include "screens/ui/pools/ComponentObjectPool.h"
#include "screens/ui/pools/NamedUIElementCache.h"

namespace Brackwen::Client {

class BrackwenPanelProvider final : public Object {
public:
    static constexpr int32_t CACHE_SIZE = 5;

    static void Describe(DescriptionOf<BrackwenPanelProvider>& type);
    BrackwenPanelProvider();

    void SetInactiveParent(SceneObject& parent) { _inactiveParent = &parent; }
    // Calls `fetched` before returning. If the panel can't be created, logs an error and doesn't call `fetched`.
    void FetchPanel(const std::string& panelId, const std::function<void(BrackwenPanel&)>& fetched);
    void ReleasePanel(BrackwenPanel& panel);
    bool IsPanelReady(const std::string& panelId) const { return _panelCache.HasEntry(panelId); }

private:
    Ref<IAssetLoader> _assetLoader;
    Handle<SceneObject> _inactiveParent;
    NamedUIElementCache<BrackwenPanel> _panelCache;
};

// Creates a new object each time a dialog is shown.
class BrackwenStackedPanelProvider final : public Object {
public:
    using Fetched = std::function<void(BrackwenStackedPanel* panel)>; // null if the dialog can't be created

    static void Describe(DescriptionOf<BrackwenStackedPanelProvider>& type);

    void SetInactiveParent(SceneObject& parent) { _inactiveParent = &parent; }
    // If the dialog is ready or `loadPanelImmediate` is true, calls `fetched` before returning. Otherwise, calls it in
    // a later frame.
    void FetchPanel(const std::string& panelId, Fetched fetched, bool loadPanelImmediate);
    void ReleasePanel(BrackwenStackedPanel& panel);
    bool IsPanelReady(const std::string& panelId) const { return _pools.contains(panelId); }

private:
    void OnLoaded(const std::string& panelId, const Ref<SceneObject>& model, const Fetched& fetched);

    Ref<IAssetLoader> _assetLoader;
    Handle<SceneObject> _inactiveParent;
    std::unordered_map<std::string, ComponentObjectPool<BrackwenStackedPanel>> _pools;
};

} // namespace Brackwen::Client
