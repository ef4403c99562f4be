#pragma once
// Strategies that make highlighted symbols blink, by fading them out and in several times.
//
//     "Blink": {"Type": "SymbolBlink", "MetaData": {"SymbolNames": ["All"], "BlinkDuration": 1, "BlinkCount": 2}}
//
//     YieldIEnum(Blink:Blink(Symbol0_0))                 -- scripts can make any symbol blink
//
// These strategies are sub-strategies of symbols. Symbols stop blinking when their highlight ends.
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class ASymbolBlink : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<ASymbolBlink>& type);
    Routine ShowHighlight(SlotSymbolStrategy& symbol) final;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;
    void Destroyed() override;

protected:
    struct Rhythm {
        int32_t count;
        float fadeOut, dark, fadeIn, bright; // seconds
        bool withChildren;
    };
    virtual Rhythm GetRhythm() const = 0;
    static Routine BlinkLook(Handle<SceneObject> look, Rhythm rhythm);
    void RestoreAlpha(const Handle<SceneObject>& look) const;

private:
    struct Blinking {
        RoutineId routine;
        Handle<SceneObject> look;
    };
    void Stop(const SlotSymbolStrategy& symbol);

    Dictionary<const SlotSymbolStrategy*, Blinking> _blinking;
};

class SymbolBlink final : public ASymbolBlink {
public:
    static void Describe(DescriptionOf<SymbolBlink>& type);
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;
    Routine Blink(Handle<SlotSymbolStrategy> symbol); // makes any symbol blink BlinkCount times

protected:
    Rhythm GetRhythm() const override;

private:
    float BlinkDuration = 1; // total seconds of all blinks
    int32_t BlinkCount = 1;
};

class ZanbaraSymbolBlink final : public ASymbolBlink {
public:
    static void Describe(DescriptionOf<ZanbaraSymbolBlink>& type);

protected:
    Rhythm GetRhythm() const override;

private:
    int32_t BlinkCount = 2;
    float BlinkFadeOutDuration = 0.35f, BlinkFadeOutHoldDuration = 0.1f;
    float BlinkFadeInDuration = 0.35f, BlinkFadeInHoldDuration = 0.2f;
    bool BlinkChildren = false;
};

} // namespace ZodaDerira2::Strategies
