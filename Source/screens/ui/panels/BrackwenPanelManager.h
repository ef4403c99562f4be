#pragma once
// Shows the screens that aren't dialogs: HUDs, the lobby, the pages of a feature. If several callers request the same
// screen, the last request determines whether it is shown, and on which layer.
//
//     panels->RequestPanelActivation(lobbyId, {"TopHud", "HUDLayer"});
//     panels->RequestPanelSuspension(shopId, "TopHud");        // hides it while the shop is open
//     panels->UnregisterPanelRequest(shopId, "TopHud");        // shows it again for the lobby
//
// A BrackwenPanelGroup manages these requests for everything that belongs to a screen.
#include "screens/ui/panels/PanelProviders.h"
#include "screens/ui/panels/SceneProvider.h"

namespace Brackwen::Client {

class UILayerManager;

struct PanelPlacement {
    std::string PanelId;
    std::string LayerId = {}; // empty: the panel's own layer
    bool operator==(const PanelPlacement&) const = default;
};

class BrackwenPanelManager final : public Object {
public:
    using PanelInitializer = std::function<void(BrackwenPanel&)>; // runs before the panel is shown
    using SceneInitializer = std::function<void(const Ref<SceneBase>&)>;

    static void Describe(DescriptionOf<BrackwenPanelManager>& type);

    // These functions show or hide a panel regardless of any requests.
    void ActivatePanel(const PanelPlacement& placement, const PanelInitializer& initializer = nullptr);
    void DeactivatePanel(const std::string& panelId, bool immediate = false);
    bool IsPanelActive(const std::string& panelId) const { return GetPanel(panelId); }
    BrackwenPanel* GetPanel(const std::string& panelId) const; // null if the panel isn't active
    std::vector<std::string> ActivePanelKeys() const;
    void Reset(bool immediate); // removes all panels and their requests, but keeps scenes

    // `initializer` only runs for the first request for a panel.
    void RequestPanelActivation(int32_t callerId, const PanelPlacement& placement,
                                const PanelInitializer& initializer = nullptr);
    // Hides the panel. If this is the first request for the panel, it takes effect only once all later requests are
    // unregistered.
    void RequestPanelSuspension(int32_t callerId, const std::string& panelId);
    void UnregisterPanelRequest(int32_t callerId, const std::string& panelId);

    void RequestSceneActivation(int32_t callerId, const std::string& sceneId,
                                const SceneInitializer& initializer = nullptr);
    void UnregisterSceneRequest(int32_t callerId, const std::string& sceneId); // closes the scene for all callers

    // The history of transitions that lead back to previous screens.
    void AddTransitionToNavHistory(std::string transitionId) { _navigationHistory.push_back(std::move(transitionId)); }
    std::string PopLastNavHistoryId(); // returns the transition to the lobby if the history is empty

    void RegisterPanelProvider(Ref<BrackwenPanelProvider> provider) { _panelProvider = std::move(provider); }

private:
    struct PanelRequest {
        int32_t RequesterId;
        PanelPlacement Placement;
        bool IsDesiredActive;
    };
    using Requests = std::vector<PanelRequest>; // the last request takes effect

    void SetPanelLayer(BrackwenPanel& panel, const std::string& requestedLayer);
    void HideAndRelease(BrackwenPanel& panel, bool immediate);
    void HandlePanelAnimateOutComplete(PanelBase& panel);
    // Replaces the caller's request, or appends it. Returns whether it is now the last request.
    static bool AddOrReplaceRequest(Requests& requests, PanelRequest request);
    Task<> ActivateScene(std::string sceneId, SceneInitializer initializer);

    Ref<UILayerManager> _layerManager;
    Ref<BrackwenPanelProvider> _panelProvider;
    Ref<BrackwenSceneProvider> _sceneProvider;
    Dictionary<std::string, Handle<BrackwenPanel>> _activePanels;
    Dictionary<std::string, Ref<SceneBase>> _activeScenes;
    Dictionary<std::string, Requests> _panelRequests;
    Dictionary<std::string, std::vector<int32_t>> _sceneRequests; // the callers that need each scene
    std::vector<std::string> _navigationHistory;
};

} // namespace Brackwen::Client
