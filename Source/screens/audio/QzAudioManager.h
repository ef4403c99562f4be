#pragma once
// Plays sounds by the names of their events, and controls the background music and ambience.
//
//     audio->PostEvent("Play_ui_button_click");
//     audio->PostEvent("Play_ui_new_number", &tray, [](uint32_t playingId) { … });  // called when the sound has ended
//     audio->SetMusic("music_lobby");
//     audio->LoadBank("bingo"), audio->UnloadBank("bingo");       // unload it once for each LoadBank
//     audio->MuteAll(true);
//
// QzAudioManager is a service in the container. Parameters and switches that aren't set for an object apply to the
// whole game.
#include "content/Names.h"
#include "engine/scene/SceneObject.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/tasks/Task.h"

namespace Qz::Engine {
class AudioEvents;
}

namespace Brackwen::Client {

class QzAudioManager final : public Object {
public:
    using SceneObject = Engine::SceneObject;
    using Ended = std::function<void(uint32_t playingId)>;

    explicit QzAudioManager(Ref<Engine::AudioEvents> events) : _events(std::move(events)) {}

    // Returns 0 and never calls `ended` if no loaded bank contains the event.
    uint32_t PostEvent(const std::string& name, const SceneObject* source = nullptr, Ended ended = nullptr);
    uint32_t PostEvent(const std::string& name, float volume, float pitch, const SceneObject* source = nullptr,
                       Ended ended = nullptr);
    uint32_t PostConditionalEvent(bool condition, const std::string& name, const SceneObject* source = nullptr,
                                  Ended ended = nullptr) {
        return condition ? PostEvent(name, source, std::move(ended)) : 0;
    }
    void StopPlayingID(uint32_t playingId, int32_t fadeMilliseconds = 0);
    void StopAll();
    void Cleanup(); // stops all sounds, and unloads all banks

    // Downloads a bank if it isn't on the device yet. LoadBankAsync() calls this function before it loads a bank. The
    // function may be null, but must not throw.
    std::function<Task<>(std::string bank)> DownloadIfMissing;

    // A bank is a group of related sounds. It stays loaded until UnloadBank() has been called as often as LoadBank().
    // Banks with speech are in the folder of their language.
    void LoadBank(const std::string& name);
    void LoadBankAsync(const std::string& name, std::function<void(bool isLoaded)> loaded = nullptr);
    void UnloadBank(const std::string& name);
    void UnloadAllBanks();
    bool HasBank(const std::string& name) const { return _banks.Contains(NameOf(name)); }
    const std::string& CurrentLocFolder() const noexcept { return _locFolder; }
    void SetCurrentLocFolder(std::string folder); // with or without a trailing slash

    void SetGameParameter(const std::string& name, float value, const SceneObject* source = nullptr);
    void SetGameParameter(const std::string& name, float value, int32_t milliseconds, const SceneObject* source);
    void SetGameParameterForPlaybackId(const std::string& name, float value, uint32_t playingId);
    float GetGameParameter(const std::string& name, const SceneObject* source = nullptr) const;
    void SetSwitch(const std::string& group, const std::string& state, const SceneObject* source = nullptr);
    std::string GetSwitch(const std::string& group, const SceneObject* source = nullptr) const;
    // Sounds are heard from the position of the listener that was added last.
    void AddListener(const SceneObject& listener);
    void RemoveListener(const SceneObject& listener);

    void SetTimescale(float scale) { SetGameParameter("Timescale", scale); }

    const std::string& CurrentMusic() const noexcept { return _music; }
    void SetMusic(const std::string& name) { SwitchBackground(_music, "music", name); }
    void StopMusic() { StopBackground(_music, "music_silent", "stop_music"); }

    const std::string& CurrentAmbience() const noexcept { return _ambience; }
    void SetAmbience(const std::string& name) { SwitchBackground(_ambience, "ambience", name); }
    void StopAmbience() { StopBackground(_ambience, "NoAmbience", "stop_ambience"); }

    float GetMusicVolume() const noexcept { return _musicVolume.value; } // from 0 to 1
    float GetEffectsVolume() const noexcept { return _effectsVolume.value; }
    void SetMusicVolume(float volume) { SetVolume(_musicVolume, volume); }
    void SetEffectsVolume(float volume) { SetVolume(_effectsVolume, volume); }

    // Unmuting restores the previous volume.
    void MuteAll(bool isMuted);
    void MuteMusic(bool isMuted) { Mute(_musicVolume, isMuted); }
    void MuteEffects(bool isMuted) { Mute(_effectsVolume, isMuted); }

private:
    struct Volume {
        const char* parameter;
        float value = 1, valueBeforeMute = 0;
        bool isMuted = false;
    };
    enum class LoadState : uint8_t { Unloaded, Failed, Loading, Loaded };
    struct Bank {
        int32_t useCount = 0; // number of callers that need the bank
        LoadState state = LoadState::Unloaded;
        std::string folder = {};
        std::vector<std::function<void(bool)>> finishedLoading = {};
    };
    static std::string NameOf(std::string bank); // removes the extension ".bnk"
    Bank& RetainBank(const std::string& name);
    std::string FolderOf(const std::string& name) const;
    Task<> Load(std::string name);
    void FinishLoading(const std::string& name, const std::string& folder, const std::string& failure);
    void SwitchBackground(std::string& current, const char* group, const std::string& name);
    void StopBackground(std::string& current, const char* silence, const char* event);
    void SetVolume(Volume& volume, float value);
    void Mute(Volume& volume, bool isMuted);

    const Ref<Engine::AudioEvents> _events;
    std::string _music, _ambience;
    Volume _musicVolume{"MusicVolume"}, _effectsVolume{"SoundVolume"};
    bool _isAllMuted = false;
    std::string _locFolder = "English(US)/";
    Dictionary<std::string, Bank> _banks;
    std::vector<const SceneObject*> _listeners;
};

} // namespace Brackwen::Client
