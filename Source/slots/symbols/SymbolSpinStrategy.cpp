#include "slots/symbols/SymbolSpinStrategy.h"

#include "slots/model/SymbolModels.h"

#include <cmath>

namespace ZodaDerira2::Strategies {

void SymbolMultiplierDataProvider::Describe(DescriptionOf<SymbolMultiplierDataProvider>& type) {
    type.Base<ASlotSymbolSubStrategy>().Implements<IGetSymbolSpinOutcome>();
    type.Constructor<>();
    type.Mark(IgnoredKeys{{"SymbolMultipliersComponentName"}});
}
QZ_STRATEGY(SymbolSpinStrategy, ASlotSymbolSubStrategy,
            (SymbolSpinOutcomeProvider, StripSymbolNames, ShapeName, SpinDownRotations, SpinDownTime, SpinDownSoundName,
             SpinDownStartSoundName, LoopingSpinDownSoundName),
            (WaitForSpinningSymbols), "SpinSpeed")

std::string SymbolMultiplierDataProvider::GetSymbolSpinOutcome(const std::string& symbolName, int32_t reel,
                                                               int32_t row) const {
    const auto model = Game().Models.Get<SymbolMultiplierModelStrategy>();
    if (!model || reel == -1 || row == -1) return symbolName;
    for (const SingleMultiplierModelStrategy& entry : model->processedMultipliers)
        if (entry.ReelIndex == reel && entry.RowIndex == row)
            return entry.Multiplier.value_or(1) > 1 ? symbolName + std::to_string(*entry.Multiplier) : symbolName;
    return symbolName;
}

static float LengthOf(const SceneObject& strip, size_t faces) {
    return strip.Parent()->Place.size.y * static_cast<float>(faces);
}

std::optional<float> SymbolSpinStrategy::PlaceOf(const std::string& face) const {
    const auto found = std::ranges::find(StripSymbolNames, face);
    if (found == StripSymbolNames.end()) return std::nullopt;
    return static_cast<float>(found - StripSymbolNames.begin()) / static_cast<float>(StripSymbolNames.size());
}

void SymbolSpinStrategy::ShowSymbolOverlay(SlotSymbolStrategy& symbol) {
    const SceneObject* look = symbol.ShownObject();
    const SceneObject* shape = look ? look->Find(ShapeName) : nullptr;
    if (!shape || shape->Children().empty()) return;
    SceneObject& strip = *shape->Children().front();

    const std::string& name = symbol.CurrentSymbolName;
    const bool isResult = symbol.ReelIndex != -1 && symbol.RowIndex != -1;
    const std::string target =
        isResult && SymbolSpinOutcomeProvider
            ? SymbolSpinOutcomeProvider->GetSymbolSpinOutcome(name, symbol.ReelIndex, symbol.RowIndex)
            : name;
    const auto place = PlaceOf(target);
    if (!place) return;
    if (const auto* spin = _spinning.Find(&strip)) StopRoutine(spin->routine);
    _spinning.Remove(&strip);
    const float end = *place * LengthOf(strip, StripSymbolNames.size());
    if (target == name)
        strip.Place.position.y = end;
    else
        _spinning[&strip] = {&strip, end, StartRoutine(SpinSymbolToOutcome(&strip, *place))};
}

// Moves the strips to their final faces, because the next stage may use the same art.
void SymbolSpinStrategy::Destroyed() {
    for (const auto& [key, spin] : _spinning)
        if (spin.strip) spin.strip->Place.position.y = spin.end;
}

void SymbolSpinStrategy::PlaySound(SoundEventHandler handler, const std::string& name) const {
    if (!name.empty()) DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.Handler = handler, .SoundName = name});
}

// An easing function that slightly overshoots the end, and then returns to it.
static float EaseWithOvershoot(float t) {
    const float u = t - 1;
    return u * u * (1.25f * u + 0.25f) + 1;
}

Routine SymbolSpinStrategy::SpinSymbolToOutcome(Handle<SceneObject> strip, float place) {
    PlaySound(SoundEventHandler::PlaySoundEffect, SpinDownStartSoundName);
    if (!std::exchange(_isLooping, true)) PlaySound(SoundEventHandler::LoopSoundEffect, LoopingSpinDownSoundName);
    PlaySound(SoundEventHandler::PlaySoundEffect, SpinDownSoundName);

    const float length = LengthOf(*strip, StripSymbolNames.size());
    const float from = strip->Place.position.y / length;
    const float distance = place + static_cast<float>(SpinDownRotations) - from;
    for (float time = 0; strip && time < SpinDownTime; time += GetWorld().FrameSeconds()) {
        const float turned = from + distance * EaseWithOvershoot(time / SpinDownTime);
        strip->Place.position.y = (turned - std::floor(turned)) * length;
        co_await NextFrame();
    }
    if (strip) strip->Place.position.y = place * length;
}

Routine SymbolSpinStrategy::WaitForSpinningSymbols() {
    const auto isRunning = [this](const auto& spin) { return GetWorld().Routines.IsRunning(spin.second.routine); };
    while (std::ranges::any_of(_spinning, isRunning)) co_await NextFrame();
    _spinning.Clear();
    if (std::exchange(_isLooping, false))
        PlaySound(SoundEventHandler::StopLoopingSoundEffect, LoopingSpinDownSoundName);
}

} // namespace ZodaDerira2::Strategies
