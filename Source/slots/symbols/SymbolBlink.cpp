#include "slots/symbols/SymbolBlink.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ASymbolBlink, ASlotSymbolSubStrategy, (), ())
QZ_STRATEGY(SymbolBlink, ASymbolBlink, (BlinkDuration, BlinkCount), (Blink), "SuddenBlink")
QZ_STRATEGY(ZanbaraSymbolBlink, ASymbolBlink,
            (BlinkCount, BlinkFadeOutDuration, BlinkFadeOutHoldDuration, BlinkFadeInDuration, BlinkFadeInHoldDuration,
             BlinkChildren),
            ())

ASymbolBlink::Rhythm SymbolBlink::GetRhythm() const {
    const float fade = BlinkDuration * 0.5f / static_cast<float>(std::max(BlinkCount, 1));
    return {BlinkCount, fade, 0, fade, 0, true};
}
ASymbolBlink::Rhythm ZanbaraSymbolBlink::GetRhythm() const {
    return {BlinkCount,          BlinkFadeOutDuration,    BlinkFadeOutHoldDuration,
            BlinkFadeInDuration, BlinkFadeInHoldDuration, BlinkChildren};
}

Routine ASymbolBlink::ShowHighlight(SlotSymbolStrategy& symbol) {
    Stop(symbol);
    SceneObject* look = symbol.ShownObject();
    if (AppliesTo(symbol) && look && look->IsActive())
        _blinking[&symbol] = {StartRoutine(BlinkLook(look, GetRhythm())), look};
    co_await NextFrame();
}

Routine ASymbolBlink::HideHighlight(SlotSymbolStrategy& symbol) {
    Stop(symbol);
    co_await NextFrame();
}

void ASymbolBlink::Stop(const SlotSymbolStrategy& symbol) {
    const Blinking blinking = _blinking[&symbol];
    _blinking.Remove(&symbol);
    StopRoutine(blinking.routine);
    RestoreAlpha(blinking.look);
    if (AppliesTo(symbol)) RestoreAlpha(symbol.ShownObject()); // even if something else dimmed the look
}

void ASymbolBlink::RestoreAlpha(const Handle<SceneObject>& look) const {
    if (look) {
        if (GetRhythm().withChildren)
            SetAlpha(*look, 1);
        else
            SetOwnAlpha(*look, 1);
    }
}

// Restores the alpha of all looks, because the next stage may use the same symbols.
void ASymbolBlink::Destroyed() {
    for (const auto& [symbol, blinking] : _blinking) RestoreAlpha(blinking.look);
}

// Also restores the alpha of symbols that don't blink, in case something else has dimmed them.
Routine SymbolBlink::HideHighlight(SlotSymbolStrategy& symbol) {
    RestoreAlpha(symbol.ShownObject());
    return ASymbolBlink::HideHighlight(symbol);
}

Routine SymbolBlink::Blink(Handle<SlotSymbolStrategy> symbol) { return BlinkLook(symbol->ShownObject(), GetRhythm()); }

Routine ASymbolBlink::BlinkLook(Handle<SceneObject> look, Rhythm rhythm) {
    const auto fade = rhythm.withChildren ? &Fade : &FadeOwn;
    for (int32_t left = rhythm.count; left > 0 && look; --left) {
        co_await fade(*look, rhythm.fadeOut, 1, 0);
        if (rhythm.dark > 0) co_await TimeSpan::FromSeconds(rhythm.dark);
        if (look) co_await fade(*look, rhythm.fadeIn, 0, 1);
        // If there is no fade-in, this waits at least one frame, so that the loop can't freeze the game.
        if (rhythm.bright > 0 || !(rhythm.fadeIn > 0)) co_await TimeSpan::FromSeconds(rhythm.bright);
    }
}

} // namespace ZodaDerira2::Strategies
