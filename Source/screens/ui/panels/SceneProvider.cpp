#include "screens/ui/panels/SceneProvider.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "runtime/tasks/Delay.h"

namespace Brackwen::Client {

void BrackwenSceneProvider::Describe(DescriptionOf<BrackwenSceneProvider>& type) {
    type.Base<Object>();
    type.Constructor<>();
    type.Injects(&BrackwenSceneProvider::_assetLoader);
}

void BrackwenSceneProvider::SetWorld(World& world) {
    _world = &world;
    _scenes.emplace(world);
}

Task<Ref<SceneBase>> BrackwenSceneProvider::FetchSceneAsync(std::string sceneId) {
    int32_t tries = 0;
    for (const int32_t milliseconds : {1000, 1000, 2000, 3000, 5000}) {
        // Another caller may have opened the scene in the meantime.
        if (SceneObject* open = _scenes->Find(sceneId)) co_return New<SceneBase>(sceneId, *open);
        if (const auto model = _assetLoader->Load<SceneObject>("/Scenes/" + sceneId))
            co_return New<SceneBase>(sceneId, _scenes->Open(sceneId, *model));
        QzLogger::LogNormal("Scenes", "Failed to load scene {0} after trying {1} times. Will retry later", sceneId,
                            tries++);
        co_await Delay(_world->GameTime, TimeSpan::FromMilliseconds(milliseconds));
    }
    QzLogger::LogError("Scenes", "Failed to load scene {0}! after retry {1} times", sceneId, tries);
    co_return nullptr;
}

// Unloads unused resources only once per frame, however many scenes are closed in it.
void BrackwenSceneProvider::ReleaseScene(const Ref<SceneBase>& scene) {
    if (!scene) return;
    _scenes->Close(scene->SceneId);
    if (!std::exchange(_isUnloading, true)) _world->Routines.Start(UnloadAtFrameEnd(RefTo(this)), WeakTo(this));
}

Routine BrackwenSceneProvider::UnloadAtFrameEnd(Ref<BrackwenSceneProvider> self) {
    co_await EndOfFrame();
    self->_isUnloading = false;
    self->_assetLoader->UnloadUnusedResources();
}

} // namespace Brackwen::Client
