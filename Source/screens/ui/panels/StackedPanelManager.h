#pragma once
// Opens dialogs by the names of their templates: on each layer one at a time, the others wait their turn.
//
//     int32_t id = panels->ActivatePanel("RoomUnlock", UILayerId::LocalPopupLayer,
//                                        {{&TypeOf<RoomUnlockDataProvider>(), intent}});
//     panels->DeactivatePanel(UILayerId::LocalPopupLayer, id);
//
// The template lies at UI/RoomUnlock and has a BrackwenStackedPanel. With each display the dialog and its data
// providers are made anew.
#include "screens/ui/layers/UILayerId.h"
#include "screens/ui/panels/StackedPanelQueue.h"

namespace Brackwen::Client {

class IUITelemetry;

// A layer by its id or its name.
struct LayerRef {
    LayerRef(UILayerId id) : name(LayerName(id)) {}
    LayerRef(std::string name_) : name(std::move(name_)) {}
    LayerRef(const char* name_) : name(name_) {}
    std::string name;
};

class StackedPanelManager : public Object {
public:
    static constexpr int32_t cNotOpened = INT32_MIN; // in place of an instance id

    static void Describe(DescriptionOf<StackedPanelManager>& type);

    // The dialog has its id before it exists.
    int32_t ActivatePanel(const std::string& panelId, const LayerRef& layer,
                          std::vector<TypeAndIntent> dataProviders = {},
                          StackInsertPosition insertionPosition = StackInsertPosition::Active,
                          std::function<void(BrackwenStackedPanel&)> callback = nullptr,
                          bool loadPanelImmediate = true);
    // Also one that only waits; it never shows. Gives false if there is none.
    bool DeactivatePanel(const LayerRef& layer, int32_t instanceId, bool instant = false);
    void DeactivateAllPanels();

    bool IsPanelActive(int32_t instanceId) const; // shown, or pushed aside
    bool IsPanelActive(const std::string& panelId) const;
    bool IsPanelDisplayed(int32_t instanceId) const;
    bool HasAnyActivePanel() const;
    bool HasAnyActivePanelAtLayers(std::span<const UILayerId> layers) const;
    BrackwenStackedPanel* GetPanel(int32_t instanceId) const; // only one that is shown
    BrackwenStackedPanel* GetPanel(const LayerRef& layer, int32_t instanceId) const;
    std::vector<BrackwenStackedPanel*> DisplayedPanels() const; // the layer that was used first comes first
    BrackwenStackedPanel* TopLevelPanel() const;                // the first of them
    std::vector<std::string> LayerNames() const;                // that have had dialogs

    void RegisterStackedPanelProvider(Ref<IStackedPanelProvider> provider);

protected:
    Ref<UILayerManager> _layerManager;
    Ref<IDataProvidingService> _dataProvidingService;
    WeakRef<Container> _container;

private:
    bool AnyQueue(const auto& isMeant) const {
        return std::ranges::any_of(_queues, [&](const auto& entry) { return isMeant(*entry.second); });
    }

    Ref<IStackedPanelProvider> _provider;
    Ref<IUITelemetry> _telemetryHelper;
    Dictionary<std::string, Ref<StackedPanelQueue>> _queues; // by their layers
    int32_t _nextPanelInstanceId = 0;
};

} // namespace Brackwen::Client
