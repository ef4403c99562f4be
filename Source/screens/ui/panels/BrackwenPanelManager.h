#pragma once
// Shows the screens that aren't dialogs: HUDs, the lobby, the pages of a feature. Several callers may request the same
// screen; the last request decides whether it is shown, and on which layer.
//
//     panels->RequestPanelActivation(lobbyId, {"TopHud", "HUDLayer"});
//     panels->RequestPanelSuspension(shopId, "TopHud");        // hidden, while the shop is open
//     panels->UnregisterPanelRequest(shopId, "TopHud");        // shown again for the lobby
//
// BrackwenPanelGroup.h does this for all that a screen consists of.
#include "screens/ui/panels/PanelProviders.h"
#include "screens/ui/panels/SceneProvider.h"

namespace Brackwen::Client {

class UILayerManager;

struct PanelPlacement {
    std::string PanelId;
    std::string LayerId = {}; // empty: the panel's own
    bool operator==(const PanelPlacement&) const = default;
};

class BrackwenPanelManager final : public Object {
public:
    using PanelInitializer = std::function<void(BrackwenPanel&)>; // before it is shown
    using SceneInitializer = std::function<void(const Ref<SceneBase>&)>;

    static void Describe(DescriptionOf<BrackwenPanelManager>& type);

    // These functions show and hide a panel, whatever callers have requested.
    void ActivatePanel(const PanelPlacement& placement, const PanelInitializer& initializer = nullptr);
    void DeactivatePanel(const std::string& panelId, bool immediate = false);
    bool IsPanelActive(const std::string& panelId) const { return GetPanel(panelId); }
    BrackwenPanel* GetPanel(const std::string& panelId) const; // null if it isn't active
    std::vector<std::string> ActivePanelKeys() const;
    void Reset(bool immediate); // no panel is active or requested any more; scenes stay

    // Only the initializer of a panel's first request runs.
    void RequestPanelActivation(int32_t callerId, const PanelPlacement& placement,
                                const PanelInitializer& initializer = nullptr);
    // Hides the panel. If nobody has requested the panel yet, this only counts once all later requests are
    // unregistered.
    void RequestPanelSuspension(int32_t callerId, const std::string& panelId);
    void UnregisterPanelRequest(int32_t callerId, const std::string& panelId);

    void RequestSceneActivation(int32_t callerId, const std::string& sceneId,
                                const SceneInitializer& initializer = nullptr);
    void UnregisterSceneRequest(int32_t callerId, const std::string& sceneId); // closes it, even if others want it

    // The transitions that lead back to where the player was.
    void AddTransitionToNavHistory(std::string transitionId) { _navigationHistory.push_back(std::move(transitionId)); }
    std::string PopLastNavHistoryId(); // the one into the lobby, if there is none

    void RegisterPanelProvider(Ref<BrackwenPanelProvider> provider) { _panelProvider = std::move(provider); }

private:
    struct PanelRequest {
        int32_t RequesterId;
        PanelPlacement Placement;
        bool IsDesiredActive;
    };
    using Requests = std::vector<PanelRequest>; // the last one counts

    void SetPanelLayer(BrackwenPanel& panel, const std::string& requestedLayer);
    void HideAndRelease(BrackwenPanel& panel, bool immediate);
    void HandlePanelAnimateOutComplete(PanelBase& panel);
    // Replaces the caller's request, or appends it. Returns whether it is the last one now.
    static bool Enter(Requests& requests, PanelRequest request);
    Task<> ActivateScene(std::string sceneId, SceneInitializer initializer);

    Ref<UILayerManager> _layerManager;
    Ref<BrackwenPanelProvider> _panelProvider;
    Ref<BrackwenSceneProvider> _sceneProvider;
    Dictionary<std::string, Handle<BrackwenPanel>> _activePanels;
    Dictionary<std::string, Ref<SceneBase>> _activeScenes;
    Dictionary<std::string, Requests> _panelRequests;
    Dictionary<std::string, std::vector<int32_t>> _sceneRequests; // the callers that want it
    std::vector<std::string> _navigationHistory;
};

} // namespace Brackwen::Client
