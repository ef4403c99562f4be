#pragma once
// Lets the clips of an object's Animator play sounds that the template lists, by index.
//
//     {"type": "PlaySoundFromAnimator", "_audioClips": ["Bundles/_zidor/fruit/Sounds/Creak", "…/Wind"],
//      "_loops": [false, true], "_volumeModifiers": [0.8]}                    // no volume means full volume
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
    Ref<Sound> Find(int32_t index) const; // null if there is none

    std::vector<std::string> _audioClips; // below Data/sounds
    std::vector<int32_t> _loops;          // 1 or true: plays until it is stopped
    std::vector<float> _volumeModifiers;
};

} // namespace ZodaDerira2
