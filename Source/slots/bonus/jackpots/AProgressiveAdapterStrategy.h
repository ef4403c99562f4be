#pragma once
// The interface that a machine's strategies and sequences use for all kinds of jackpots. The default implementation has
// no jackpots: each step takes one frame, and no symbol gets a marker.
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

    // Jackpot markers on symbols: see ProgressiveOverlay.h. The reel or row is -1 for symbols outside the visible rows.
    virtual bool ShouldShowSymbolAtIndex(int32_t, int32_t) { return false; }
    virtual Routine CreateSymbol(SceneObject&, Ref<SceneObject>&) { co_await NextFrame(); } // builds a symbol's marker
    virtual void ShowSymbolEffect(const SceneObject&, int32_t) {} // called when a marked symbol lands on a reel
};

// The adapter for machines whose jackpots depend on the bet. NTierProgressiveContainer shows and pays these jackpots.
class NTierProgressiveAdapterStrategy final : public AProgressiveAdapterStrategy {
public:
    static void Describe(DescriptionOf<NTierProgressiveAdapterStrategy>& type);
    const std::string& GetProgressiveName() const { return Game().Configuration.GameData.EndpointKey; }

private:
    Routine WaitAFrame() { co_await NextFrame(); }
    void DoNothing() {}
};

} // namespace ZodaDerira2::Strategies
