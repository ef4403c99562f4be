#include "screens/ui/panels/PanelSoundPlayer.h"

#include "core/injection/Container.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

void PanelSoundPlayer::Describe(DescriptionOf<PanelSoundPlayer>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("ChangeMusic", &PanelSoundPlayer::ChangeMusic);
    type.Field("ChangeAmbience", &PanelSoundPlayer::ChangeAmbience);
    type.Field("Music", &PanelSoundPlayer::Music);
    type.Field("Ambience", &PanelSoundPlayer::Ambience);
    type.Field("SetSkipBuilderIntroMusic", &PanelSoundPlayer::SetSkipBuilderIntroMusic);
    type.Field("OpenSFX", &PanelSoundPlayer::OpenSFX);
    type.Field("RestorePreviousOnHide", &PanelSoundPlayer::RestorePreviousOnHide);
    type.Method("PlayMyAudio", &PanelSoundPlayer::PlayMyAudio);
    type.Method("RestorePrevious", &PanelSoundPlayer::RestorePrevious);
    type.Method("ClearPreviousAudio", &PanelSoundPlayer::ClearPreviousAudio);
    type.InjectsIfThere(&PanelSoundPlayer::_audio);
}

void PanelSoundPlayer::Created() {
    _panel = Owner().Get<HideableUIElement>();
    if (!_panel) return;
    _panel->OnShow.Add(WeakDelegate(this, &PanelSoundPlayer::OnPanelShow));
    _panel->OnHide.Add(WeakDelegate(this, &PanelSoundPlayer::OnPanelHide));
}

void PanelSoundPlayer::Destroyed() { RestorePrevious(); }

void PanelSoundPlayer::PlayMyAudio() {
    if (!_audio || std::exchange(_isPlayingMine, true)) return;
    _audio->PostEvent(OpenSFX);
    if (!std::exchange(_previousClipNamesStored, true)) {
        _previousMusic = _audio->CurrentMusic();
        _previousAmbience = _audio->CurrentAmbience();
    }
    if (SetSkipBuilderIntroMusic) _audio->PostEvent("set_skip_builder_intro");
    if (ChangeMusic) {
        if (Music.empty())
            _audio->StopMusic();
        else
            _audio->SetMusic(Music);
    }
    if (ChangeAmbience) {
        if (Ambience.empty())
            _audio->StopAmbience();
        else
            _audio->SetAmbience(Ambience);
    }
}

void PanelSoundPlayer::RestorePrevious() {
    if (!std::exchange(_isPlayingMine, false) || !RestorePreviousOnHide) return;
    if (ChangeMusic) _audio->SetMusic(_previousMusic.empty() ? "music_silent" : _previousMusic);
    if (ChangeAmbience) _audio->SetAmbience(_previousAmbience.empty() ? "NoAmbience" : _previousAmbience);
}

} // namespace Brackwen::Client
