#pragma once
// Plays the sounds of named events, which are defined in the sound banks in Data/sounds.
//
//     Ref<AudioEvents> audio = New<AudioEvents>(world.MainThread, assets, mixer);
//     audio->LoadBank("common");
//     uint32_t ball = audio->Post("Play_ui_new_number", &tray, [](uint32_t playing) { … });   // called at the end
//     audio->SetParameter("MusicVolume", 0.8f);
//     audio->SetSwitch("music", "lobby");
//     audio->Update(world.RealFrameSeconds());                                                // once a frame
//
// Each playing sound has a nonzero id. Its callback is called once, in a later frame, never from within a call to
// AudioEvents. If the same sound is due twice in quick succession, only the first one is heard. Without a mixer, every
// event name is accepted, and the event ends by the next frame.
#include "engine/scene/SceneObject.h"
#include "runtime/tasks/SynchronizationContext.h"
#include "runtime/tasks/Task.h"

#include <unordered_map>

namespace Qz::Engine {

class Assets;
class Mixer;
class SoundBank;
class Voice;
struct SoundEvent;

class AudioEvents : public Object {
public:
    using Ended = std::function<void(uint32_t playing)>;

    explicit AudioEvents(SynchronizationContext& mainThread) : _mainThread(mainThread) {}
    AudioEvents(SynchronizationContext& mainThread, Assets& files, Ref<Mixer> mixer)
        : _mainThread(mainThread), _files(&files), _mixer(std::move(mixer)) {}

    // Events are available while their bank is loaded. Unloading a bank doesn't stop sounds that are already playing.
    bool HasBank(const std::string& name) const;
    void LoadBank(const std::string& name); // throws IOException or FormatException
    Task<> LoadBankAsync(std::string name); // like LoadBank, but reads the bank on another thread
    void UnloadBank(const std::string& name) { _banks.erase(name); }

    const Ref<Mixer>& Output() const noexcept { return _mixer; } // may be null

    bool HasEvent(const std::string& event) const { return !event.empty() && (!_mixer || FindBank(event)); }
    // Returns the id of the sound, or 0 if the event is unknown.
    uint32_t Post(const std::string& event, const SceneObject* source = nullptr, Ended ended = nullptr);
    void Stop(uint32_t playing, double fadeSeconds = 0); // does nothing if the sound has already ended
    void StopAll();
    void Update(double seconds);
    // Without a listener, all sounds come from the centre.
    void SetListener(const SceneObject* listener) { _listener = WeakTo(listener); }

    // Parameters apply to the whole game, to the sounds of one object, or to a single sound ("PerSoundVolume" and
    // "PerSoundPitch"). An object without its own value uses that of the game. If neither is set, the getters return 0
    // and "".
    void SetParameter(const std::string& name, float value, const SceneObject* source = nullptr);
    void GlideParameter(const std::string& name, float value, double seconds, const SceneObject* source = nullptr);
    void SetParameterOf(uint32_t playing, const std::string& name, float value);
    float GetParameter(const std::string& name, const SceneObject* source = nullptr) const;
    void SetSwitch(const std::string& group, const std::string& value, const SceneObject* source = nullptr);
    std::string GetSwitch(const std::string& group, const SceneObject* source = nullptr) const;

private:
    struct Playing {
        uint32_t id;
        Ended ended;
        std::string name = {};
        WeakRef<const SceneObject> source = {};
        Ref<const SoundBank> bank = {};
        const SoundEvent* event = nullptr; // owned by `bank`
        Ref<Voice> voice = {};
        std::string stateSound = {};
        float volume = 1, pitch = 1;
        double age = 0; // seconds since the event was posted

        bool FollowsSwitch() const; // true even if the switch's current state has no sound
    };
    struct Setting {
        std::string name;
        WeakRef<const SceneObject> source;
        Value value;
    };
    struct Glide { // a gradual change of a parameter
        std::string name;
        WeakRef<const SceneObject> source;
        float value;
        double secondsLeft;
    };
    void MoveParameters(double seconds);
    Ref<const SoundBank> FindBank(const std::string& event) const;
    void StartEvent(Playing& playing);
    bool HasJustBegun(const SoundEvent& event) const;
    void Play(Playing& playing, const std::string& sound);
    void FollowSwitch(Playing& playing);
    void UpdateVoice(Playing& playing);
    void StopEvent(const std::string& event, double fadeSeconds);
    void Set(const std::string& name, Value value, const SceneObject* source);
    Value Get(const std::string& name, const SceneObject* source) const;

    SynchronizationContext& _mainThread;
    Assets* const _files = nullptr;
    const Ref<Mixer> _mixer;
    std::unordered_map<std::string, Ref<const SoundBank>> _banks;
    std::vector<Playing> _playing;
    std::vector<Setting> _settings;
    std::vector<Glide> _glides;
    WeakRef<const SceneObject> _listener;
    uint32_t _lastId = 0;
};

} // namespace Qz::Engine
