#include "features/room/scene/ZidorRoomPresentation.h"

#include "core/injection/Container.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Client {

static constexpr const char* cDefaultPowerupTemplate = "Rooms/Powerup";

void ZidorRoomPresentation::Describe(DescriptionOf<ZidorRoomPresentation>& type) {
    type.Base<Object>();
    type.Constructor<>();
    type.Injects(&ZidorRoomPresentation::_assetLoader, &ZidorRoomPresentation::_sceneProvider,
                 &ZidorRoomPresentation::_zidorSimContext, &ZidorRoomPresentation::_audio);
}

std::vector<Ref<ILoadTask>> ZidorRoomPresentation::GetLoadTasks() {
    ShutdownZidorRoomScene();
    const auto room = _zidorSimContext->Sim()->RoomSim()->Proto();
    std::vector<Ref<ILoadTask>> tasks{
        New<LoadSceneTask>(room->Scene, _sceneProvider,
                           [self = RefTo(this)](const Ref<SceneBase>& scene) { self->_zidorRoomScene = scene; })};
    for (const auto& powerup : room->AvailablePowerups())
        if (const auto proto = powerup.Proto())
            for (const std::string& path : {proto->Template, proto->DaubTemplate})
                if (!path.empty()) tasks.push_back(LoadTemplate(path));
    for (const std::string& bank : room->AdditionalSoundbanks) tasks.push_back(New<LoadSoundBankTask>(bank, _audio));
    return tasks;
}

Ref<ILoadTask> ZidorRoomPresentation::LoadTemplate(const std::string& path) {
    const TaskCompletionSource<> loaded;
    _assetLoader->Load(TypeOf<SceneObject>(), path, RefTo(this), [this, path, loaded](const Ref<Object>& model) {
        if (const auto found = model.As<SceneObject>()) _templates.TryAdd(path, found);
        loaded.SetResult();
    });
    return New<LoadSimpleTask>(loaded.GetTask(), path);
}

Ref<SceneObject> ZidorRoomPresentation::GetTemplate(const std::string& path) {
    if (const Ref<SceneObject>* known = _templates.Find(path)) return *known;
    const auto model = _assetLoader->Load<SceneObject>(path);
    if (model) _templates.TryAdd(path, model);
    return model;
}

Ref<SceneObject> ZidorRoomPresentation::GetPowerupTemplate(const std::string& path) {
    return GetTemplate(path.empty() ? cDefaultPowerupTemplate : path);
}

void ZidorRoomPresentation::ActivateZidorScene() {
    if (_zidorRoomScene && _zidorRoomScene->Root) _sceneProvider->OpenScenes().MakeActive(*_zidorRoomScene->Root);
}

void ZidorRoomPresentation::ShutdownZidorRoomScene() {
    if (const auto scene = std::exchange(_zidorRoomScene, nullptr)) _sceneProvider->ReleaseScene(scene);
    _templates.Clear();
}

} // namespace Brackwen::Client
