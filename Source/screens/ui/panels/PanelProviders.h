#pragma once
// Creates panels by name: "Lobby" from the template UI/Lobby. BrackwenPanelProvider creates the screens that stay,
// BrackwenStackedPanelProvider the dialogs.
//
//     panels->SetHome(spare);                       // an inactive object, for the panels that aren't shown
//     panels->FetchPanel("Lobby", [](BrackwenPanel& panel) { … });
//     panels->ReleasePanel(panel);                  // one that was deactivated can be shown again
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

    void SetHome(SceneObject& home) { _home = &home; }
    // Calls back before it returns. If there is no such panel, it logs an error and doesn't call back.
    void FetchPanel(const std::string& panelId, const std::function<void(BrackwenPanel&)>& fetched);
    void ReleasePanel(BrackwenPanel& panel);
    bool IsPanelReady(const std::string& panelId) const { return _panelCache.HasEntry(panelId); }

private:
    Ref<IAssetLoader> _assetLoader;
    Handle<SceneObject> _home;
    NamedUIElementCache<BrackwenPanel> _panelCache;
};

// Creates a new dialog each time that one is shown.
class BrackwenStackedPanelProvider final : public Object {
public:
    using Fetched = std::function<void(BrackwenStackedPanel* panel)>; // null if there is none of that name

    static void Describe(DescriptionOf<BrackwenStackedPanelProvider>& type);

    void SetHome(SceneObject& home) { _home = &home; }
    // Calls `fetched` before it returns if the dialog is ready or `loadPanelImmediate` is true, otherwise in a later
    // frame.
    void FetchPanel(const std::string& panelId, Fetched fetched, bool loadPanelImmediate);
    void ReleasePanel(BrackwenStackedPanel& panel);
    bool IsPanelReady(const std::string& panelId) const { return _pools.contains(panelId); }

private:
    void OnLoaded(const std::string& panelId, const Ref<SceneObject>& model, const Fetched& fetched);

    Ref<IAssetLoader> _assetLoader;
    Handle<SceneObject> _home;
    std::unordered_map<std::string, ComponentObjectPool<BrackwenStackedPanel>> _pools;
};

} // namespace Brackwen::Client
