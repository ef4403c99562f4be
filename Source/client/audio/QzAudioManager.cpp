#include "client/audio/QzAudioManager.h"

namespace Brackwen::Client {

void QzAudioManager::Cleanup() {
    StopAll();
    UnloadAllBanks();
}

void QzAudioManager::LoadBankAsync(std::string name, const std::function<void(bool)>& loaded) {
    LoadBank(std::move(name));
    if (loaded) loaded(true);
}

void QzAudioManager::UnloadBank(std::string name) {
    const std::string file = FileOf(std::move(name));
    if (int32_t* wanted = _banks.Find(file); wanted && --*wanted <= 0) _banks.Remove(file);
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
