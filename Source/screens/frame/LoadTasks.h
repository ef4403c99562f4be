#pragma once
// Loading steps that a presentation completes before it appears.
//
//     std::vector<Ref<ILoadTask>> loads = {New<LoadSceneTask>("ZidorRoom", scenes, [this](const auto& s) { _room = s; }),
//                                          New<LoadSoundBankTask>("bingo", audio),
//                                          New<LoadSimpleTask>(FetchCards(), "cards")};
//     for (const auto& load : loads) ForgetTask(load->Load([this](ILoadTask& done) { Count(done); }));
//
// If loading fails, `onComplete` isn't called, and the task that Load returned fails.
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/panels/SceneProvider.h"

namespace Brackwen::Client {

class ILoadTask {
public:
    using Complete = std::function<void(ILoadTask&)>;
    virtual ~ILoadTask() = default;
    virtual Task<> Load(Complete onComplete) = 0;
};

class LoadSceneTask final : public Object, public ILoadTask {
public:
    using Loaded = std::function<void(const Ref<SceneBase>&)>;
    LoadSceneTask(std::string sceneName, Ref<BrackwenSceneProvider> scenes, Loaded onLoaded)
        : SceneName(std::move(sceneName)), _scenes(std::move(scenes)), _onLoaded(std::move(onLoaded)) {}

    Task<> Load(Complete onComplete) override;
    std::string ToString() const override { return "LoadSceneTask: " + SceneName; }

    const std::string SceneName;

private:
    const Ref<BrackwenSceneProvider> _scenes;
    const Loaded _onLoaded;
};

class LoadSimpleTask final : public Object, public ILoadTask {
public:
    LoadSimpleTask(Task<> task, std::string name) : Name(std::move(name)), _task(std::move(task)) {}

    Task<> Load(Complete onComplete) override;
    std::string ToString() const override { return "LoadSimpleTask: " + Name; }

    const std::string Name;

private:
    const Task<> _task;
};

class LoadSoundBankTask final : public Object, public ILoadTask { // also completes if the bank doesn't exist
public:
    LoadSoundBankTask(std::string bankName, Ref<QzAudioManager> audio)
        : BankName(std::move(bankName)), _audio(std::move(audio)) {}

    Task<> Load(Complete onComplete) override;
    std::string ToString() const override { return "LoadSoundBankTask: " + BankName; }

    const std::string BankName;

private:
    const Ref<QzAudioManager> _audio;
};

} // namespace Brackwen::Client
