#include "slots/sound/ReverbStrategy.h"

#include "engine/audio/Reverb.h"
#include "slots/sound/SoundManager.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ReverbStrategy, AViewStrategy, (), (AddReverb, ChangeAudioReverbPreset))

void ReverbStrategy::AddReverb() {
    _hasReverb = true;
    Game().Service<SoundManager>().Reverb = 0;
}

void ReverbStrategy::ChangeAudioReverbPreset(const Words& words) {
    if (!_hasReverb || words.empty()) return;
    static constexpr int32_t cUser = 27; // for custom settings, which aren't supported
    int32_t preset = TryParse<int32_t>(words[0]).value_or(-1);
    if (preset == cUser) preset = 0;
    if (preset < 0 || preset > cReverbs)
        return QzLogger::LogError("Slots", "{0}: there is no reverb {1}.", Owner().Name, words[0]);
    Game().Service<SoundManager>().Reverb = static_cast<uint8_t>(preset);
}

void ReverbStrategy::Destroyed() {
    if (_hasReverb) Game().Service<SoundManager>().Reverb = 0;
}

} // namespace ZodaDerira2::Strategies
