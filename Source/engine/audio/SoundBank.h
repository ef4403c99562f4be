#pragma once
// A folder of sounds, such as Data/sounds/common, and the events that play them. Each sound has an event with the name
// of its file: "Play_ui_card" plays Play_ui_card.ogg. Other events are defined in the folder's events.json:
//
//     {
//       "game_start": {"group": "music", "byState": [["music_lobby", "lobby"], ["music_silent", ""]], "isLooped": true,
//                      "volumeParameter": "MusicVolume", "fade": 1.5},
//       "Play_ui_bonus_idle": {"sounds": ["idle"], "isLooped": true, "volume": 0.5},
//       "Stop_ui_bonus_idle": {"stops": ["Play_ui_bonus_idle"], "fade": 0.3},
//       "stop_music": {"sets": [["music", "music_silent"]]}
//     }
#include "engine/audio/Sound.h"

#include <string_view>
#include <unordered_map>

namespace Qz::Engine {

struct SoundEvent {
    struct Pair {
        static void Describe(DescriptionOf<Pair>& type);
        std::string key, value;
    };
    static void Describe(DescriptionOf<SoundEvent>& type);

    std::vector<std::string> sounds; // one of these sounds is played each time
    std::string group;               // switch whose state selects the sound
    std::vector<Pair> byState;       // the sound for each state; empty for silence
    bool isLooped = false;
    float volume = 1;
    std::string volumeParameter = "SoundVolume"; // parameter that scales the volume
    double fade = 0;                             // duration of fades when sounds are stopped or replaced, in seconds
    std::vector<std::string> stops;              // events whose sounds are stopped
    std::vector<Pair> sets;                      // switches to set, and their new states
};

class SoundBank final : public Object {
public:
    // Contents of individual files, by file name without extension.
    using LooseFiles = std::unordered_map<std::string, std::string>;

    // Reads all folders, then `files`. Later files override earlier ones of the same name. `name` is only for error
    // messages. Throws an IOException or a FormatException.
    SoundBank(const std::string& name, const std::vector<std::string>& folders, const LooseFiles& files);

    const SoundEvent* FindEvent(const std::string& name) const; // null if there is no such event
    SoundFile FindSound(const std::string& name) const;         // null if there is no such sound

private:
    void Add(const std::string& name, SoundFile file);
    void AddEvents(const std::string& place, std::string_view text);

    std::unordered_map<std::string, SoundEvent> _events;
    std::unordered_map<std::string, SoundFile> _sounds;
};

} // namespace Qz::Engine
