#include "slots/animation/AnimationEvents.h"

#include "slots/sound/SoundManager.h"

namespace ZodaDerira2 {

void AnimationEvents::Describe(DescriptionOf<AnimationEvents>& type) {
    using Self = AnimationEvents;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, SfxDefaultVolume, MusicDefaultVolume)
    type.Method("DispatchStringEvent", &Self::DispatchStringEvent, {"text"});
    type.Method("DispatchAnimatorStringEvent", &Self::DispatchAnimatorStringEvent, {"text"});
    type.Method("PlaySoundFromBundleString", &Self::PlaySoundFromBundleString, {"text"});
    type.Method("SwitchMusicEvent", &Self::SwitchMusicEvent, {"text"});
    type.Method("StopMusicEvent", &Self::StopMusicEvent);
}

// Splits the name of a sound, such as "fruit-Sounds/Creak", and passes its bundle and path to `play`.
static void WithSound(const std::string& text, const auto& play) {
    const size_t dash = text.find('-');
    if (dash == std::string::npos)
        return QzLogger::LogError("Slots", "\"{0}\" isn't a sound, written as bundle-path", text);
    play(text.substr(0, dash), text.substr(dash + 1, text.find('-', dash + 1) - dash - 1));
}

void AnimationEvents::PlaySoundFromBundleString(const std::string& text) {
    WithSound(text, [&](const std::string& bundle, const std::string& path) {
        SlotGame::Of(*this).Service<SoundManager>().PlaySoundEffect(bundle, path, {.Volume = SfxDefaultVolume});
    });
}

void AnimationEvents::SwitchMusicEvent(const std::string& text) {
    WithSound(text, [&](const std::string& bundle, const std::string& path) {
        SlotGame::Of(*this).Service<SoundManager>().SwitchMusic(bundle, path,
                                                                {.Volume = MusicDefaultVolume, .Loop = true});
    });
}

void AnimationEvents::StopMusicEvent() { SlotGame::Of(*this).Service<SoundManager>().StopMusic(); }

bool ClipWatch::HasEnded() {
    const bool isPlaying = _animator && _animator->IsActive() && _animator->State() == _state;
    const float progress = isPlaying ? _animator->Progress() : 1;
    return progress >= 1 || progress < std::exchange(_lastProgress, progress);
}

} // namespace ZodaDerira2
