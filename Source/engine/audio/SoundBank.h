#pragma once
// The sounds that belong together, such as those in Data/sounds/common. Each is played by the name of its file:
// "Play_ui_card" for Play_ui_card.ogg. Events that do more are defined in the folder's events.json:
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

    std::vector<std::string> sounds; // one of them is played each time
    std::string group;               // the switch whose state decides what is heard
    std::vector<Pair> byState;       // the sound for each state; an empty one is silent
    bool isLooped = false;
    float volume = 1;
    std::string volumeParameter = "SoundVolume"; // makes it louder or softer
    double fade = 0;                             // seconds in which a sound replaces or stops another
    std::vector<std::string> stops;              // the events whose sounds it stops
    std::vector<Pair> sets;                      // switches, and the states to which it sets them
};

class SoundBank final : public Object {
public:
    // Files that aren't in a folder, by their names without extensions.
    using LooseFiles = std::unordered_map<std::string, std::string>;

    // Reads all folders, then `files`: a later file replaces earlier ones with the same name. `name` is only for
    // messages. Throws IOException and FormatException.
    SoundBank(const std::string& name, const std::vector<std::string>& folders, const LooseFiles& files);

    const SoundEvent* FindEvent(const std::string& name) const; // null if there is none
    SoundFile FindSound(const std::string& name) const;         // null if there is none

private:
    void Add(const std::string& name, SoundFile file);
    void AddEvents(const std::string& place, std::string_view text);

    std::unordered_map<std::string, SoundEvent> _events;
    std::unordered_map<std::string, SoundFile> _sounds;
};

} // namespace Qz::Engine
