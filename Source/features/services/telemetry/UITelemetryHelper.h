#pragma once
// Reports the player's touches and the panels that they open. One record is sent two frames after each touch. It
// contains the button, the panels and the state that were reported in the meantime.
#include "core/injection/Container.h"
#include "game/MetaSimulation.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/ui/panels/PanelServices.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/telemetry/TelemetryReceiver.h"

namespace Brackwen::Client {

class UITelemetryHelper final : public Object,
                                public IUITelemetry,
                                public DeferredClient::IClientSystem,
                                public DeferredClient::IPerFrameUpdate {
public:
    // `scene` returns the name that is reported as the previous panel if there was no such panel.
    UITelemetryHelper(Ref<TelemetryReceiver> telemetry, Ref<ISimulationProvider<MetaSimulation>> player,
                      std::function<std::string()> scene)
        : _telemetry(std::move(telemetry)), _player(std::move(player)), _scene(std::move(scene)) {}

    void TouchCoord(float x, float y) override;
    void ButtonTap(const std::string& buttonId, const std::string& actionName,
                   const std::vector<std::string>& dataKeyRoots) override;
    void ScreenTransition(const std::string& previousPanelId, const std::string& nextPanelId) override;
    void ActivePanelScreenTransition(const std::string& previousPanelId, const std::string& nextPanelId) override;
    void ScreenTransitionWithSubstate(const std::string& nextPanelId, const std::string& substateId) override;
    void EmitUIInteractionEvent(const std::string& buttonId, const std::string& actionName) override;

    void RunOnceInitialization() override {}
    void Initialize() override {}
    void Shutdown(bool) override {}
    int32_t Priority() const override { return 0; }
    void Update(float) override;

private:
    static constexpr int64_t cNever = -10;
    struct Report { // two reported names, and the frame in which they were reported
        int64_t frame = cNever;
        std::string first, second;
    };
    bool IsRecent(const Report& report) const { return report.frame >= _frameCount - 2; }
    void Emit() const;

    const Ref<TelemetryReceiver> _telemetry;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const std::function<std::string()> _scene;
    int64_t _frameCount = 0, _touchFrame = cNever;
    float _x = 0, _y = 0;
    Report _button;              // the button's id, and its action
    Report _panels;              // the previous panel, and the next
    Report _substate;            // the panel, and its state
    int64_t _keysFrame = cNever; // the frame in which a button reported its keys
    std::vector<std::string> _dataKeyRoots;
};

} // namespace Brackwen::Client
