#include "slots/wins/NOfAKindStrategy.h"

#include "slots/game/StoredValues.h"
#include "slots/model/WagerController.h"
#include "slots/scene/SceneObjects.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(NOfAKindStrategy, AViewStrategy,
            (SlotReelStrategies, CelebrationEffectDuration, SymbolEffectDuration, MusicFadeDuration, MinimumMusicVolume,
             PaylineMaskTemplate, WinMultiplierThreshold, SymbolNames, CelebrationBundleName, CelebrationPathName,
             CelebrationSoundNames, SymbolEffectName, SymbolSoundName),
            (Init, Reset, Play, CleanUp, SetSymbolEffectDuration))

bool NOfAKindStrategy::HasPaidEnough() const {
    const auto bet = static_cast<float>(GetLong(*Game().Stored, WagerController::cLastBet));
    return static_cast<float>(Values().GetAsLong("TotalPayout")) >= WinMultiplierThreshold * bet;
}

bool NOfAKindStrategy::IsCelebrated(const PaylineWin& win) const {
    if (win.reels != static_cast<uint32_t>(PaylineMaskTemplate)) return false;
    return std::ranges::any_of(_paylines.PlacesOf(win), [&](const ReelRow& place) {
        const auto* symbol = FindSymbol(SlotReelStrategies, place);
        return symbol && std::ranges::find(SymbolNames, symbol->CurrentSymbolName) != SymbolNames.end();
    });
}

std::vector<Handle<SlotSymbolStrategy>> NOfAKindStrategy::FindSymbols() const {
    std::vector<Handle<SlotSymbolStrategy>> symbols;
    const auto lines = Model<PaylineModelStrategy>();
    if (!lines || !HasPaidEnough()) return symbols;
    for (const PaylineWin& win : WinsOf(*lines)) {
        if (!IsCelebrated(win)) continue;
        for (const ReelRow& place : _paylines.PlacesOf(win))
            if (const Handle<SlotSymbolStrategy> symbol = FindSymbol(SlotReelStrategies, place))
                if (std::ranges::find(symbols, symbol) == symbols.end()) symbols.push_back(symbol);
    }
    return symbols;
}

Routine NOfAKindStrategy::Play() {
    if (_isSkipped) co_return;
    const std::vector<Handle<SlotSymbolStrategy>> symbols = FindSymbols(); // Handles: a script may destroy the symbols
    if (symbols.empty()) co_return;

    Ref<SceneObject> effect;
    co_await BuildSceneObject(Game(), CelebrationBundleName, CelebrationPathName, effect,
                              {.anchor = AnchorLocation::MiddleCenter, .offset = {0, 0, -200}}); // above all symbols
    HideEffects(); // an earlier celebration may still be running
    _effect = effect.Get();
    _isMusicLow = true;
    FadeMusic(MinimumMusicVolume);
    if (const auto count = static_cast<int32_t>(CelebrationSoundNames.size()))
        PlayAndRememberSound(CelebrationSoundNames[static_cast<size_t>(Game().Random.Range(0, count - 1))]);
    co_await WaitUnlessSkipped(CelebrationEffectDuration);
    if (!_isSkipped) {
        for (const auto& symbol : symbols)
            if (SceneObject* shown = symbol ? symbol->SlotSymbolObject->Find(SymbolEffectName) : nullptr) {
                shown->SetActive(true);
                _symbolEffects.push_back(shown);
            }
        PlayAndRememberSound(SymbolSoundName);
        co_await WaitUnlessSkipped(SymbolEffectDuration);
    }
    CleanUp();
}

Routine NOfAKindStrategy::WaitUnlessSkipped(float seconds) {
    const ScaledClock& clock = GetWorld().GameTime;
    const TimeSpan end = clock.Elapsed() + TimeSpan::FromSeconds(seconds);
    while (clock.Elapsed() < end && !_isSkipped) co_await NextFrame();
}

void NOfAKindStrategy::Handle_CHANGE_STATE(const Value& state) {
    if (!state.Is<std::string>() || state.As<std::string>() != "OnSkip") return;
    _isSkipped = true;
    CleanUp();
}

// Restores the music's volume, because the music continues in the next stage.
void NOfAKindStrategy::Handle_UNLOAD_VIEW_ASSETS() {
    if (_isMusicLow) CleanUp();
}

void NOfAKindStrategy::CleanUp() {
    HideEffects();
    StopSound(_lastSound);
    _isMusicLow = false;
    FadeMusic(Values().Get<float>("MusicVolume"));
}

void NOfAKindStrategy::HideEffects() {
    if (const auto effect = std::exchange(_effect, {})) GetWorld().Destroy(*effect);
    for (const auto& effect : std::exchange(_symbolEffects, {}))
        if (effect) effect->SetActive(false);
}

void NOfAKindStrategy::PlayAndRememberSound(const std::string& name) {
    PlaySound(name);
    if (!name.empty()) _lastSound = name;
}

void NOfAKindStrategy::FadeMusic(float volume) const {
    DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.Handler = SoundEventHandler::FadeMusic,
                                                          .Volume = volume,
                                                          .FadeOutDuration = MusicFadeDuration});
}

} // namespace ZodaDerira2::Strategies
