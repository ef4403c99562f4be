#include "features/services/telemetry/GameTelemetry.h"
#include "features/services/telemetry/LoadingTimes.h"
#include "features/services/telemetry/LoginDiagnostics.h"
#include "features/services/telemetry/UITelemetryHelper.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/Feature.h"
#include "screens/ui/panels/SceneProvider.h"

namespace Brackwen::Client {

// Returns the scene's name for the telemetry. No scene is open until the lobby has loaded.
static std::string SceneOf(Container& services) {
    const Engine::Scenes& scenes = services.Resolve<BrackwenSceneProvider>()->OpenScenes();
    const std::string name = scenes.All().empty() ? "loading" : scenes.Active().Name;
    return name == "DrevaskStrip" ? "lobby" : name;
}

static Ref<UITelemetryHelper> MakeHelper(Container& c) {
    return New<UITelemetryHelper>(c.Resolve<GameTelemetry>()->Root(), c.Resolve<ISimulationProvider<MetaSimulation>>(),
                                  [services = WeakRef<Container>(RefTo(&c))] { return SceneOf(*services.Lock()); });
}

Feature TelemetryFeature() {
    return {
        .Install =
            [](Container& services) {
                if (!services.Has<EnginePrefsDrivenConfig>() || !GameTelemetry::IsWanted(services)) return;
                services.AddSingle<GameTelemetry>([](Container& c) { return New<GameTelemetry>(c); });
                services.AddSingle<IClientTelemetry>(
                    [](Container& c) -> Ref<IClientTelemetry> { return c.Resolve<GameTelemetry>(); });
                services.AddSingle<TelemetryReceiver>([](Container& c) { return c.Resolve<GameTelemetry>()->Root(); });
                services.AddSingle<UITelemetryHelper>(MakeHelper);
                services.AddSingle<IUITelemetry>(
                    [](Container& c) -> Ref<IUITelemetry> { return c.Resolve<UITelemetryHelper>(); });
            },
        .Start =
            [](Container& services, ClientSystems& systems) {
                if (!services.Has<GameTelemetry>()) return;
                systems.Register(services.Resolve<GameTelemetry>());
                systems.Register(services.Resolve<UITelemetryHelper>());
                systems.Register(New<LoginDiagnostics>(services));
                systems.Register(New<LoadingTimes>(services.Resolve<TelemetryReceiver>(),
                                                   services.Resolve<ISimulationProvider<MetaSimulation>>(),
                                                   services.Resolve<IClock>(), services.Resolve<UIActionRegistry>()));
            }};
}

} // namespace Brackwen::Client
