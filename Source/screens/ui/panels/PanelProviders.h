#pragma once
// Makes panels from the templates of their names, below UI/: screens that stay, and dialogs.
//
//     panels->SetHome(spare);                       // an inactive object: what nobody shows sleeps below it
//     panels->FetchPanel("Lobby", [](BrackwenPanel& panel) { … });
//     panels->ReleasePanel(panel);                  // one that was switched off may be shown again
#include "screens/binding/models/IAssetLoader.h"
#include "screens/ui/panels/BrackwenPanel.h"
#include "screens/ui/panels/IStackedPanelProvider.h"
#include "screens/ui/pools/ComponentObjectPool.h"
#include "screens/ui/pools/NamedUIElementCache.h"

namespace Brackwen::Client {

class IPanelProvider {
public:
    virtual ~IPanelProvider() = default;
    // Calls back before it returns; not at all if there is no such panel, which the log tells.
    virtual void FetchPanel(const std::string& panelId, const std::function<void(BrackwenPanel&)>& fetched) = 0;
    virtual void ReleasePanel(BrackwenPanel& panel) = 0;
    virtual bool IsPanelReady(const std::string& panelId) const = 0;
};

class BrackwenPanelProvider final : public Object, public IPanelProvider {
public:
    static constexpr int32_t CACHE_SIZE = 5;

    static void Describe(DescriptionOf<BrackwenPanelProvider>& type);
    BrackwenPanelProvider();

    void SetHome(SceneObject& home) { _home = &home; }
    void FetchPanel(const std::string& panelId, const std::function<void(BrackwenPanel&)>& fetched) override;
    void ReleasePanel(BrackwenPanel& panel) override;
    bool IsPanelReady(const std::string& panelId) const override { return _panelCache.HasEntry(panelId); }

private:
    Ref<IAssetLoader> _assetLoader;
    Handle<SceneObject> _home;
    NamedUIElementCache<BrackwenPanel> _panelCache;
};

class BrackwenStackedPanelProvider final : public Object, public IStackedPanelProvider {
public:
    static void Describe(DescriptionOf<BrackwenStackedPanelProvider>& type);

    void SetHome(SceneObject& home) { _home = &home; }
    void FetchPanel(const std::string& panelId, Fetched fetched, bool loadPanelImmediate) override;
    void ReleasePanel(BrackwenStackedPanel& panel) override;
    bool IsPanelReady(const std::string& panelId) const override { return _pools.contains(panelId); }

private:
    void OnLoaded(const std::string& panelId, const Ref<SceneObject>& model, const Fetched& fetched);

    Ref<IAssetLoader> _assetLoader;
    Handle<SceneObject> _home;
    std::unordered_map<std::string, ComponentObjectPool<BrackwenStackedPanel>> _pools;
};

} // namespace Brackwen::Client
