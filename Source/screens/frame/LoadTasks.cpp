#include "screens/frame/LoadTasks.h"

#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Client {

Task<> LoadSceneTask::Load(Complete onComplete) {
    const Ref<SceneBase> scene = co_await _scenes->FetchSceneAsync(SceneName);
    _onLoaded(scene);
    onComplete(*this);
}

Task<> LoadSimpleTask::Load(Complete onComplete) {
    co_await _task;
    onComplete(*this);
}

Task<> LoadSoundBankTask::Load(Complete onComplete) {
    const TaskCompletionSource<> loaded;
    _audio->LoadBankAsync(BankName, [loaded](bool) { loaded.SetResult(); });
    co_await loaded.GetTask();
    onComplete(*this);
}

} // namespace Brackwen::Client
