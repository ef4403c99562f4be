#pragma once
// The interface through which a machine's other strategies and its sequences use its jackpots, whatever kind they are.
// This base class has no jackpots: each step takes a frame, and no symbol gets a marker.
//
//     "Marker": {"Type": "ProgressiveOverlay", "Strategies": {"ProgressiveAdapter": "Jackpots"}}
//     "wait Jackpots ProcessSpinEnd"
//
//     if (jackpots->ShouldShowSymbolAtIndex(reel, row)) …
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AProgressiveAdapterStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AProgressiveAdapterStrategy>& type);

    virtual Routine Init() { co_await NextFrame(); }
    virtual Routine LoadAssets() { co_await NextFrame(); }
    virtual Routine CreateProgressiveContainer() { co_await NextFrame(); }
    virtual Routine ProcessSpinEnd() { co_await NextFrame(); }
    virtual Routine WaitForProgressiveComplete() { co_await NextFrame(); }
    Routine ResetAutoSpins() { co_await NextFrame(); }
    void ShowAllSymbolEffects() {}

    virtual bool GetProgressiveActiveOnGame() const { return false; }
    virtual bool ProgressiveIsQualified() const { return false; } // whether the current bet can win a jackpot

    // Markers of jackpots on symbols: see ProgressiveOverlay.h. The reel or row is -1 for symbols outside the window.
    virtual bool ShouldShowSymbolAtIndex(int32_t, int32_t) { return false; }
    virtual Routine CreateSymbol(SceneObject&, Ref<SceneObject>&) { co_await NextFrame(); } // builds a symbol's marker
    virtual void ShowSymbolEffect(const SceneObject&, int32_t) {} // the marked symbol has landed on that reel
};

// The adapter of machines whose jackpots depend on the bet: NTierProgressiveContainer shows and pays those.
class NTierProgressiveAdapterStrategy final : public AProgressiveAdapterStrategy {
public:
    static void Describe(DescriptionOf<NTierProgressiveAdapterStrategy>& type);
    const std::string& GetProgressiveName() const { return Game().Configuration.GameData.EndpointKey; }

private:
    Routine WaitAFrame() { co_await NextFrame(); }
    void DoNothing() {}
};

} // namespace ZodaDerira2::Strategies
