#pragma once
// Loads what the screen of a bingo room needs, and keeps it until the room is left. It is a service.
//
//     for (const auto& load : presentation->GetLoadTasks()) …        // for the room of the current round
//     presentation->ActivateZidorScene();
//     Ref<SceneObject> firework = presentation->GetPowerupTemplate(powerup->Template);
//     presentation->ShutdownZidorRoomScene();
#include "game/zidor/round/ZidorSim.h"
#include "runtime/collections/Dictionary.h"
#include "screens/frame/LoadTasks.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class ZidorRoomPresentation final : public Object {
public:
    static void Describe(DescriptionOf<ZidorRoomPresentation>& type);

    std::vector<Ref<ILoadTask>> GetLoadTasks();
    // These load the template if it isn't loaded yet. If the path of a powerup's template is empty, the default
    // template is returned, which shows the powerup's icon.
    Ref<SceneObject> GetPowerupTemplate(const std::string& path);
    Ref<SceneObject> GetDaubTemplate(const std::string& path) { return GetTemplate(path); }
    Ref<SceneObject> GetTemplate(const std::string& path);

    void ActivateZidorScene();
    void ShutdownZidorRoomScene();

private:
    Ref<ILoadTask> LoadTemplate(const std::string& path);

    Ref<IAssetLoader> _assetLoader;
    Ref<BrackwenSceneProvider> _sceneProvider;
    Ref<ISimulationProvider<Sim::ZidorSim>> _zidorSimContext;
    Ref<QzAudioManager> _audio;
    Ref<SceneBase> _zidorRoomScene;
    Dictionary<std::string, Ref<SceneObject>> _templates;
};

} // namespace Brackwen::Client
