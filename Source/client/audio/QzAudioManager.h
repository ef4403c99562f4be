#pragma once
// What the game lets be heard: sounds by the names of their events, and the music and ambience that go on behind them.
//
//     audio->PostEvent("Play_ui_button_click");
//     audio->SetMusic("lobby");
//     const std::string before = audio->CurrentMusic();
#include "content/Names.h"
#include "engine/audio/AudioEvents.h"

namespace Brackwen::Client {

class QzAudioManager final : public Object {
public:
    explicit QzAudioManager(Ref<Engine::AudioEvents> events) : _events(std::move(events)) {}

    // 0 for an empty name.
    uint32_t PostEvent(std::string_view name, const Engine::SceneObject* source = nullptr,
                       Engine::AudioEvents::Ended ended = nullptr) {
        return _events->Post(name, source, std::move(ended));
    }

    const std::string& CurrentMusic() const noexcept { return _music; }
    void SetMusic(const std::string& name) { Switch(_music, "music", name); }
    void StopMusic() { Stop(_music, "music_silent", "stop_music"); }

    const std::string& CurrentAmbience() const noexcept { return _ambience; }
    void SetAmbience(const std::string& name) { Switch(_ambience, "ambience", name); }
    void StopAmbience() { Stop(_ambience, "NoAmbience", "stop_ambience"); }

private:
    void Switch(std::string& current, const char* group, const std::string& name) {
        if (current == name) return;
        current = name;
        _events->SetSwitch(group, name);
    }
    void Stop(std::string& current, const char* silence, const char* event) {
        current = silence;
        PostEvent(event);
    }

    Ref<Engine::AudioEvents> _events;
    std::string _music, _ambience;
};

} // namespace Brackwen::Client
