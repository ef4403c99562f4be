#pragma once
// Strategies that animate highlighted symbols. Each symbol's look needs an Animator with the configured states.
//
//     "BonusGlow": {"Type": "AnimateSymbolSubStrategy",
//                   "MetaData": {"TargetSymbol": "BONUS", "AnimateState1": "Glow", "AnimateState2": "Idle"}}
//
// Symbols aren't highlighted while a feature has set their State. If a feature has set State2, it is played instead of
// AnimateState2. Scripts can play any state:
//
//     BonusGlow:Animate("BONUS", "Shake")                -- on the symbol that was highlighted last
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

// Plays `state` on the look named `symbolName`, or on the object at `path` below that look.
void PlaySymbolAnimation(const SlotSymbolStrategy& symbol, const std::string& symbolName, const std::string& state,
                         const std::string& path = {});

class AnimateSymbolSubStrategy : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<AnimateSymbolSubStrategy>& type);
    void Init(SlotSymbolStrategy& symbol) override { _symbol = &symbol; }
    Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;

    void SetTargetSymbol(const Words& words) { TargetSymbol = Word(words, 0, TargetSymbol); }
    void ClearTargetSymbol() { TargetSymbol.clear(); }
    void PlayState(const SlotSymbolStrategy& symbol, const std::string& state) const {
        Play(symbol, symbol.CurrentSymbolName, state);
    }
    // Plays `animation` on the look named `symbolName` of the symbol that was highlighted last.
    void AnimateLook(const std::string& symbolName, const std::string& animation) const { // named Animate in scripts
        if (_symbol) Play(*_symbol, symbolName, animation);
    }

protected:
    virtual void Play(const SlotSymbolStrategy& symbol, const std::string& symbolName, const std::string& state) const {
        PlaySymbolAnimation(symbol, symbolName, state, AnimatorPath);
    }
    bool IsTarget(const SlotSymbolStrategy& symbol) const {
        return !TargetSymbol.empty() && symbol.CurrentSymbolName == TargetSymbol;
    }
    bool IsActiveState() const;
    void PlayEndState(const SlotSymbolStrategy& symbol) const;

    std::string AnimatorPath, TargetSymbol;
    std::string AnimateState1, AnimateState2; // played when the highlight begins and ends
    Words ActiveStates;                       // the machine's states in which symbols are animated; empty: all
    Handle<SlotSymbolStrategy> _symbol;       // the symbol that was highlighted last
};

// Animates a symbol from its first highlight until CleanUp.
class AnimateLoopingSymbolSubStrategy : public AnimateSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<AnimateLoopingSymbolSubStrategy>& type);
    Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override { return ASlotSymbolSubStrategy::HideHighlight(symbol); }
    Routine CleanUp(SlotSymbolStrategy& symbol) override;

private:
    void Play(const SlotSymbolStrategy& symbol, const std::string& symbolName, const std::string& state) const override;
    bool DontResetIfNotHighlighted = false;
};
class ScatterBonusLoopingSymbolSubStrategy final : public AnimateLoopingSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<ScatterBonusLoopingSymbolSubStrategy>& type);
};

// Plays InitialAnimateState for the first highlight of a symbol, and AnimateState1 for later ones.
class AnimateSymbolSubStrategy2 final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<AnimateSymbolSubStrategy2>& type);
    Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;
    Routine CleanUp(SlotSymbolStrategy& symbol) override;
    void AnimateLook(const SlotSymbolStrategy& slotSymbol, const std::string& symbolName,
                     const std::string& animation) const; // named Animate in scripts

private:
    void Play(const SlotSymbolStrategy& symbol, const std::string& state) const {
        AnimateLook(symbol, TargetSymbol, state);
    }
    std::string TargetSymbol, InitialAnimateState, AnimateState1, AnimateState2, OriginalState;
};

// Sends SYMBOL_FREESPIN_TRIGGER with the reel and row of each symbol that lands in the window.
class SendAnimationEventSymbolSubStrategy final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SendAnimationEventSymbolSubStrategy>& type);
    void Init(SlotSymbolStrategy& symbol) override { SlotSymbol = &symbol; }
    void OnSpinStop(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override {
        SlotSymbol = &symbol;
        return ASlotSymbolSubStrategy::HideHighlight(symbol);
    }

    Handle<SlotSymbolStrategy> SlotSymbol; // the symbol of the last call, for scripts
};

} // namespace ZodaDerira2::Strategies
