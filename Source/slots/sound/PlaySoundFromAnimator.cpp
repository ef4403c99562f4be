#include "slots/sound/PlaySoundFromAnimator.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "slots/sound/SoundManager.h"

namespace ZodaDerira2 {

void PlaySoundFromAnimator::Describe(DescriptionOf<PlaySoundFromAnimator>& type) {
    using Self = PlaySoundFromAnimator;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _audioClips, _loops, _volumeModifiers)
    type.Method("PlayAudioClip", &Self::PlayAudioClip, {"index"});
    type.Method("StopAudioClip", &Self::StopAudioClip, {"index"});
}

Ref<Sound> PlaySoundFromAnimator::Find(int32_t index) const {
    Screen* screen = Screen::Find(Owner());
    const bool isListed = index >= 0 && index < std::ssize(_audioClips);
    return screen && isListed ? screen->Files.TrySound(_audioClips[static_cast<size_t>(index)]) : nullptr;
}

void PlaySoundFromAnimator::PlayAudioClip(int32_t index) {
    const Ref<Sound> sound = Find(index);
    if (!sound) return;
    const auto place = static_cast<size_t>(index);
    const float volume = place < _volumeModifiers.size() ? _volumeModifiers[place] : 0;
    SlotGame::Of(*this).Service<SoundManager>().PlaySoundEffect(
        sound, {.Volume = volume > 0 ? volume : 1, .Loop = place < _loops.size() && _loops[place] != 0});
}

void PlaySoundFromAnimator::StopAudioClip(int32_t index) {
    if (const Ref<Sound> sound = Find(index)) SlotGame::Of(*this).Service<SoundManager>().StopSoundEffect(sound->Name);
}

} // namespace ZodaDerira2
