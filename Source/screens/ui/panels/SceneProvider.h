#pragma once
// Opens and closes the additional scenes that screens need.
//
//     Ref<SceneBase> room = co_await scenes->FetchSceneAsync("ZidorRoom");     // null if it can't be loaded
//     scenes->ReleaseScene(room);
#include "engine/scene/Scenes.h"
#include "screens/EngineNames.h"
#include "screens/binding/models/IAssetLoader.h"

namespace Brackwen::Client {

class SceneBase final : public Object {
public:
    SceneBase(std::string sceneId, SceneObject& root) : SceneId(std::move(sceneId)), Root(&root) {}
    const std::string SceneId;
    const Handle<SceneObject> Root;
};

class BrackwenSceneProvider final : public Object {
public:
    static void Describe(DescriptionOf<BrackwenSceneProvider>& type);

    void SetWorld(World& world);
    Scenes& OpenScenes() { return *_scenes; }

    // Retries for a while if the scene can't be loaded, because it may still be downloading.
    Task<Ref<SceneBase>> FetchSceneAsync(std::string sceneId);
    void ReleaseScene(const Ref<SceneBase>& scene); // does nothing if null

private:
    static Routine UnloadAtFrameEnd(Ref<BrackwenSceneProvider> self);

    Ref<IAssetLoader> _assetLoader;
    World* _world = nullptr;
    std::optional<Scenes> _scenes;
    bool _isUnloading = false;
};

} // namespace Brackwen::Client
