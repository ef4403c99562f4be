#pragma once
// Lets an object's animation clips play sounds by index. The object's template lists the sounds.
//
//     {"type": "PlaySoundFromAnimator", "_audioClips": ["Bundles/_zidor/fruit/Sounds/Creak", "…/Wind"],
//      "_loops": [false, true], "_volumeModifiers": [0.8]}                    // volumes default to 1
//     "calls": [[0.5, "PlayAudioClip", [1]], [2, "StopAudioClip", [1]]]                          in the clip's track
//
// Use PlaySoundEventFromAnimator for sounds in the machine's SoundList.
#include "engine/audio/Sound.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class PlaySoundFromAnimator final : public Component {
public:
    static void Describe(DescriptionOf<PlaySoundFromAnimator>& type);

private:
    void PlayAudioClip(int32_t index);
    void StopAudioClip(int32_t index);
    Ref<Sound> Find(int32_t index) const; // null if there is no such sound

    std::vector<std::string> _audioClips; // paths below Data/sounds
    std::vector<int32_t> _loops;          // 1 or true: the clip loops until it is stopped
    std::vector<float> _volumeModifiers;
};

} // namespace ZodaDerira2
