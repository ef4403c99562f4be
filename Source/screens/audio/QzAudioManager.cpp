#include "screens/audio/QzAudioManager.h"

#include "core/logging/QzLogger.h"
#include "engine/audio/AudioEvents.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

uint32_t QzAudioManager::PostEvent(const std::string& name, const SceneObject* source, Ended ended) {
    // If no banks are loaded, the client is shutting down. Dialogs may still post events while they close.
    const bool isShuttingDown = _banks.IsEmpty();
    if (!name.empty() && !isShuttingDown && !_events->HasEvent(name))
        QzLogger::LogWarning("QzAudioManager", "Event with name '{0}' is invalid!", name);
    return _events->Post(name, source, std::move(ended));
}

uint32_t QzAudioManager::PostEvent(const std::string& name, float volume, float pitch, const SceneObject* source,
                                   Ended ended) {
    const uint32_t playingId = PostEvent(name, source, std::move(ended));
    if (volume != 1) SetGameParameterForPlaybackId("PerSoundVolume", volume, playingId);
    if (pitch != 1) SetGameParameterForPlaybackId("PerSoundPitch", pitch, playingId);
    return playingId;
}

void QzAudioManager::StopPlayingID(uint32_t playingId, int32_t fadeMilliseconds) {
    _events->Stop(playingId, fadeMilliseconds / 1000.0);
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

QzAudioManager::Bank& QzAudioManager::RetainBank(const std::string& name) {
    Bank& bank = _banks[name];
    ++bank.useCount;
    if (bank.state < LoadState::Loading) bank.folder = FolderOf(name);
    return bank;
}

void QzAudioManager::LoadBank(const std::string& nameOrFile) {
    const std::string name = NameOf(nameOrFile);
    const Bank& bank = RetainBank(name);
    if (bank.state >= LoadState::Loading) return;
    std::string failure;
    try {
        _events->LoadBank(bank.folder);
    } catch (const Exception& e) {
        failure = e.Message();
    }
    FinishLoading(name, bank.folder, failure);
}

void QzAudioManager::LoadBankAsync(const std::string& nameOrFile, std::function<void(bool)> loaded) {
    const std::string name = NameOf(nameOrFile);
    Bank& bank = RetainBank(name);
    if (loaded) bank.finishedLoading.push_back(std::move(loaded));
    if (bank.state == LoadState::Loaded) return FinishLoading(name, bank.folder, "");
    if (std::exchange(bank.state, LoadState::Loading) != LoadState::Loading) DeferredClient::ForgetTask(Load(name));
}

Task<> QzAudioManager::Load(std::string name) {
    if (DownloadIfMissing) {
        co_await DownloadIfMissing(_locFolder + name);
        co_await DownloadIfMissing(name);
    }
    const std::string folder = FolderOf(name);
    if (Bank* bank = _banks.Find(name)) bank->folder = folder;
    std::string failure;
    try {
        co_await _events->LoadBankAsync(folder);
    } catch (const Exception& e) {
        failure = e.Message();
    }
    FinishLoading(name, folder, failure);
}

void QzAudioManager::FinishLoading(const std::string& name, const std::string& folder, const std::string& failure) {
    if (!failure.empty())
        QzLogger::LogWarning("QzAudioManager", "Loading sound bank {0} return non-success code: {1}", name, failure);
    Bank* bank = _banks.Find(name);
    if (!bank) return _events->UnloadBank(folder); // the bank was unloaded while it was loading
    bank->state = failure.empty() ? LoadState::Loaded : LoadState::Failed;
    for (const auto& callback : std::exchange(bank->finishedLoading, {})) callback(failure.empty());
}

void QzAudioManager::UnloadBank(const std::string& nameOrFile) {
    const std::string name = NameOf(nameOrFile);
    Bank* bank = _banks.Find(name);
    if (!bank || --bank->useCount > 0) return;
    const Bank unloaded = std::move(*bank);
    _banks.Remove(name);
    _events->UnloadBank(unloaded.folder);
    for (const auto& callback : unloaded.finishedLoading) callback(false); // a caller may be waiting for the bank
}

void QzAudioManager::UnloadAllBanks() {
    while (!_banks.IsEmpty()) {
        const std::string name = _banks.begin()->first;
        _banks[name].useCount = 1;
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
void QzAudioManager::SetGameParameterForPlaybackId(const std::string& name, float value, uint32_t playingId) {
    _events->SetParameterOf(playingId, name, value);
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

void QzAudioManager::SwitchBackground(std::string& current, const char* group, const std::string& name) {
    if (current == name) return;
    current = name;
    SetSwitch(group, name);
}

void QzAudioManager::StopBackground(std::string& current, const char* silence, const char* event) {
    current = silence;
    PostEvent(event);
}

void QzAudioManager::SetVolume(Volume& volume, float value) {
    volume.value = value;
    SetGameParameter(volume.parameter, value);
}

void QzAudioManager::Mute(Volume& volume, bool isMuted) {
    if (std::exchange(volume.isMuted, isMuted) == isMuted) return;
    if (isMuted) volume.valueBeforeMute = volume.value;
    SetVolume(volume, isMuted ? 0 : volume.valueBeforeMute);
}

void QzAudioManager::MuteAll(bool isMuted) {
    if (std::exchange(_isAllMuted, isMuted) == isMuted) return;
    MuteMusic(isMuted);
    MuteEffects(isMuted);
}

} // namespace Brackwen::Client
