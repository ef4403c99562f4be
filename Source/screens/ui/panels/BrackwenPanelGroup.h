#pragma once
// Everything that belongs to a screen: its panels, the panels that it hides, its scenes and its data providers.
//
//     Ref<BrackwenPanelGroup> lobby = New<BrackwenPanelGroup>(lobbyId, {{"TopHud"}, {"City", "HUDLayer"}}, {"CityScene"});
//     container->Inject(*lobby);
//     lobby->AddDataProvider(TypeOf<LobbyDataProvider>(), intent);
//     lobby->Show([] { … });                    // called when its scenes are loaded
//     lobby->Hide();
//
// The group can't be modified while it is shown. Only AddScenes() still works; it takes effect in the next Show().
#include "screens/ui/panels/BrackwenPanelManager.h"
#include "screens/ui/panels/ScreenDataProviders.h"

namespace Brackwen::Client {

class BrackwenPanelGroup : public Object {
public:
    static void Describe(DescriptionOf<BrackwenPanelGroup>& type);
    explicit BrackwenPanelGroup(int32_t groupId, std::vector<PanelPlacement> panelPlacements = {},
                                std::vector<std::string> sceneNames = {})
        : _groupId(groupId), _panelPlacements(std::move(panelPlacements)), _sceneNamesToLoad(std::move(sceneNames)) {}
    BrackwenPanelGroup(int32_t groupId, std::vector<TypeAndIntent> dataProviderClasses)
        : _groupId(groupId), _dataProviderClasses(std::move(dataProviderClasses)) {}

    bool IsActive() const noexcept { return _isActive; }

    void AddPanels(const std::vector<PanelPlacement>& placements);
    void RemovePanels(const std::vector<PanelPlacement>& placements);
    void RemovePanels(const std::vector<std::string>& panelIds); // removes them from all layers
    void AddSuspendedPanels(const std::vector<std::string>& panelIds);
    void RemoveSuspendedPanels(const std::vector<std::string>& panelIds);
    // Replaces the group's scenes.
    void AddScenes(std::vector<std::string> sceneNames) { _sceneNamesToLoad = std::move(sceneNames); }
    void AddDataProvider(const Type& type, const Ref<IIntent>& intent); // does nothing if `type` was already added
    void RemoveDataProviders(std::span<const Type* const> types);

    virtual void Show(std::function<void()> postShowAction = nullptr);
    virtual void Hide();

private:
    bool MayChange(std::string_view channel = "Panels",
                   std::string_view refusal = "Modifying a PanelGroup while it is active is not supported.") const;
    void ActivatePanels();
    void SceneLoaded(const Ref<SceneBase>& scene);

    const int32_t _groupId; // identifies the group in its requests to the panel manager
    std::vector<PanelPlacement> _panelPlacements;
    std::vector<std::string> _sceneNamesToLoad, _outstandingSceneNamesToLoad, _suspensionPanelIds;
    std::vector<std::string> _requestedSceneNames; // scenes requested by the last Show()
    std::vector<TypeAndIntent> _dataProviderClasses;
    ScreenDataProviders _activeDataProviders;
    std::function<void()> _postShowAction;
    bool _isActive = false;

    Ref<BrackwenPanelManager> _panelManager;
    Ref<IDataProvidingService> _dataProvidingService;
    WeakRef<Container> _container;
};

} // namespace Brackwen::Client
