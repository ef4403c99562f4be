#include "screens/audio/QzAudioManager.h"

#include "core/logging/QzLogger.h"
#include "engine/audio/AudioEvents.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

uint32_t QzAudioManager::PostEvent(const std::string& name, const SceneObject* source, Ended ended) {
    // No banks are loaded while the client ends, but dialogs that close may still post events.
    const bool isOver = _banks.IsEmpty();
    if (!name.empty() && !isOver && !_events->Knows(name))
        QzLogger::LogWarning("QzAudioManager", "Event with name '{0}' is invalid!", name);
    return _events->Post(name, source, std::move(ended));
}

uint32_t QzAudioManager::PostEvent(const std::string& name, float volume, float pitch, const SceneObject* source,
                                   Ended ended) {
    const uint32_t playing = PostEvent(name, source, std::move(ended));
    if (volume != 1) SetGameParameterForPlaybackId("PerSoundVolume", volume, playing);
    if (pitch != 1) SetGameParameterForPlaybackId("PerSoundPitch", pitch, playing);
    return playing;
}

void QzAudioManager::StopPlayingID(uint32_t playing, int32_t fadeMilliseconds) {
    _events->Stop(playing, fadeMilliseconds / 1000.0);
}
void QzAudioManager::StopAll() { _events->StopAll(); }

void QzAudioManager::Cleanup() {
    StopAll();
    UnloadAllBanks();
}

std::string QzAudioManager::NameOf(std::string bank) {
    if (bank.ends_with(".bnk")) bank.resize(bank.size() - 4);
    return bank;
}

void QzAudioManager::SetCurrentLocFolder(std::string folder) {
    folder.resize(folder.find_last_not_of("/\\") + 1);
    _locFolder = folder.empty() ? "English(US)/" : folder + "/";
}

std::string QzAudioManager::FolderOf(const std::string& name) const {
    return _events->HasBank(_locFolder + name) ? _locFolder + name : name;
}

QzAudioManager::Bank& QzAudioManager::Want(const std::string& name) {
    Bank& bank = _banks[name];
    ++bank.wanted;
    if (bank.state < LoadState::Loading) bank.folder = FolderOf(name);
    return bank;
}

void QzAudioManager::LoadBank(const std::string& given) {
    const std::string name = NameOf(given);
    const Bank& bank = Want(name);
    if (bank.state >= LoadState::Loading) return;
    std::string failure;
    try {
        _events->LoadBank(bank.folder);
    } catch (const Exception& e) {
        failure = e.Message();
    }
    Complete(name, bank.folder, failure);
}

void QzAudioManager::LoadBankAsync(const std::string& given, std::function<void(bool)> loaded) {
    const std::string name = NameOf(given);
    Bank& bank = Want(name);
    if (loaded) bank.finishedLoading.push_back(std::move(loaded));
    if (bank.state == LoadState::Loaded) return Complete(name, bank.folder, "");
    if (std::exchange(bank.state, LoadState::Loading) != LoadState::Loading) DeferredClient::ForgetTask(Load(name));
}

Task<> QzAudioManager::Load(std::string name) {
    if (Bring) {
        co_await Bring(_locFolder + name);
        co_await Bring(name);
    }
    const std::string folder = FolderOf(name);
    if (Bank* bank = _banks.Find(name)) bank->folder = folder;
    std::string failure;
    try {
        co_await _events->LoadBankAsync(folder);
    } catch (const Exception& e) {
        failure = e.Message();
    }
    Complete(name, folder, failure);
}

void QzAudioManager::Complete(const std::string& name, const std::string& folder, const std::string& failure) {
    if (!failure.empty())
        QzLogger::LogWarning("QzAudioManager", "Loading sound bank {0} return non-success code: {1}", name, failure);
    Bank* bank = _banks.Find(name);
    if (!bank) return _events->UnloadBank(folder); // unloaded while it was loading
    bank->state = failure.empty() ? LoadState::Loaded : LoadState::Failed;
    for (const auto& tell : std::exchange(bank->finishedLoading, {})) tell(failure.empty());
}

void QzAudioManager::UnloadBank(const std::string& given) {
    const std::string name = NameOf(given);
    Bank* bank = _banks.Find(name);
    if (!bank || --bank->wanted > 0) return;
    const Bank unloaded = std::move(*bank);
    _banks.Remove(name);
    _events->UnloadBank(unloaded.folder);
    for (const auto& tell : unloaded.finishedLoading) tell(false); // a caller may be waiting for it
}

void QzAudioManager::UnloadAllBanks() {
    while (!_banks.IsEmpty()) {
        const std::string name = _banks.begin()->first;
        _banks[name].wanted = 1;
        UnloadBank(name);
    }
}

void QzAudioManager::SetGameParameter(const std::string& name, float value, const SceneObject* source) {
    _events->SetParameter(name, value, source);
}
void QzAudioManager::SetGameParameter(const std::string& name, float value, int32_t milliseconds,
                                      const SceneObject* source) {
    _events->GlideParameter(name, value, milliseconds / 1000.0, source);
}
void QzAudioManager::SetGameParameterForPlaybackId(const std::string& name, float value, uint32_t playing) {
    _events->SetParameterOf(playing, name, value);
}
float QzAudioManager::GetGameParameter(const std::string& name, const SceneObject* source) const {
    return _events->GetParameter(name, source);
}
void QzAudioManager::SetSwitch(const std::string& group, const std::string& state, const SceneObject* source) {
    _events->SetSwitch(group, state, source);
}
std::string QzAudioManager::GetSwitch(const std::string& group, const SceneObject* source) const {
    return _events->GetSwitch(group, source);
}

void QzAudioManager::AddListener(const SceneObject& listener) {
    _listeners.push_back(&listener);
    _events->SetListener(&listener);
}

void QzAudioManager::RemoveListener(const SceneObject& listener) {
    std::erase(_listeners, &listener);
    _events->SetListener(_listeners.empty() ? nullptr : _listeners.back());
}

void QzAudioManager::Switch(std::string& current, const char* group, const std::string& name) {
    if (current == name) return;
    current = name;
    SetSwitch(group, name);
}

void QzAudioManager::Stop(std::string& current, const char* silence, const char* event) {
    current = silence;
    PostEvent(event);
}

void QzAudioManager::Set(Volume& volume, float value) {
    volume.value = value;
    SetGameParameter(volume.parameter, value);
}

void QzAudioManager::Mute(Volume& volume, bool isMuted) {
    if (std::exchange(volume.isMuted, isMuted) == isMuted) return;
    if (isMuted) volume.whenMuted = volume.value;
    Set(volume, isMuted ? 0 : volume.whenMuted);
}

void QzAudioManager::MuteAll(bool isMuted) {
    if (std::exchange(_isAllMuted, isMuted) == isMuted) return;
    MuteMusic(isMuted);
    MuteEffects(isMuted);
}

} // namespace Brackwen::Client
