#pragma once
// Loads the assets for a bingo room, and keeps them until the player leaves the room. ZidorRoomPresentation is a
// service in the container.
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
    // The getters load the template if it isn't loaded yet. If `path` is empty, GetPowerupTemplate() returns the
    // default template with the powerup's icon.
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
