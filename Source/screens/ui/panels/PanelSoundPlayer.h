#pragma once
// Plays a panel's own music and ambience while it is shown. Afterwards, the music and ambience from before the panel's
// first opening resume.
//
//     {"type": "PanelSoundPlayer", "ChangeMusic": true, "Music": "slots", "OpenSFX": "Play_slots_open"}
#include "screens/ui/panels/HideableUIElement.h"

namespace Brackwen::Client {

class PanelSoundPlayer final : public Component {
public:
    static void Describe(DescriptionOf<PanelSoundPlayer>& type);

    bool ChangeMusic = false, ChangeAmbience = false;
    std::string Music, Ambience; // empty: silence
    bool SetSkipBuilderIntroMusic = false;
    std::string OpenSFX;
    bool RestorePreviousOnHide = true;

    void PlayMyAudio();
    void RestorePrevious();
    void ClearPreviousAudio() {
        _previousMusic.clear();
        _previousAmbience.clear();
    }

    void Created() override;
    void Enabled() override { PlayMyAudio(); }
    void Disabled() override { RestorePrevious(); }
    void Destroyed() override;

private:
    void OnPanelShow(HideableUIElement&) { PlayMyAudio(); }
    void OnPanelHide(HideableUIElement&) { RestorePrevious(); }

    Ref<QzAudioManager> _audio;
    Handle<HideableUIElement> _panel;
    bool _isPlayingMine = false, _previousClipNamesStored = false;
    std::string _previousMusic, _previousAmbience;
};

} // namespace Brackwen::Client
