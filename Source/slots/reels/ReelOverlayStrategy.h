#pragma once
// Shows overlays on the reels that a reply has locked, by running its sub-strategies one after another.
//
//     "Locks": {"Type": "ReelOverlayStrategy", "Strategies": {"ReelOverlaySubStrategies": ["Swap"]}},
//     "Swap": {"Type": "ReelOverlaySymbolSwapSubStrategy", "MetaData": {"SymbolName": "WILD", "SwapOnHide": false},
//              "Strategies": {"ReelSetStrategy": "Reels", "SwapSymbolStrategy": "Wilds"}}
//     "wait Locks Run", "wait Locks Hide"                // after the reels have stopped, and before they start again
//
// ReelOverlayAssets.h has sub-strategies that show objects on the reels. If the player has stopped the reels early, Run
// shows the final state immediately.
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"
#include "slots/symbols/SwapSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class AReelOverlaySubStrategy : public AViewStrategy {
public:
    using Locks = Ref<ReelColumnLockModelStrategy>; // null if no reply has contained locks

    static void Describe(DescriptionOf<AReelOverlaySubStrategy>& type);
    virtual Routine Init(Locks locks) = 0;
    virtual Routine Run(Locks locks) = 0;
    virtual Routine Resolve(Locks locks) = 0; // shows the final state immediately, after Init
    virtual Routine Hide() = 0;               // acts on the reels of the last Run
    virtual Routine Clear() = 0;

protected:
    // Returns the reels that get their own overlay, as indexes within their playfield.
    std::vector<int32_t> ReelsToCover(const Numbers& lockedReels) const;

    int32_t ReelsBundledAmount = 0;                        // number of adjacent reels that one overlay covers
    std::optional<std::vector<int32_t>> OutcomeIndexRange; // limits the overlays to these reels; empty: all reels
    Handle<MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtility; // if set, the playfields share their overlays
    Locks PreviousReelLockModel;
};

class ReelOverlayStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ReelOverlayStrategy>& type);
    void Created() override { On(CoreEvents::ANALYTICS_LOG_EVENT, &ReelOverlayStrategy::Handle_ANALYTICS_LOG_EVENT); }

private:
    Routine Init();
    Routine Run();
    Routine Hide();
    Routine Clear();
    Routine Resolve();
    void Handle_ANALYTICS_LOG_EVENT(const Value& data);

    std::vector<Handle<AReelOverlaySubStrategy>> ReelOverlaySubStrategies;
    bool _acceptsStop = false; // true from the end of Hide() until the player stops the reels; later stops are ignored
    bool _isStoppedEarly = false, _isShown = false;
};

// Swaps the symbols of the locked reels.
class ReelOverlaySymbolSwapSubStrategy final : public AReelOverlaySubStrategy {
public:
    static void Describe(DescriptionOf<ReelOverlaySymbolSwapSubStrategy>& type);
    Routine Init(Locks locks) override { return Run(std::move(locks)); }
    Routine Run(Locks locks) override;
    Routine Resolve(Locks) override { co_await NextFrame(); }
    Routine Hide() override;
    Routine Clear() override { co_await NextFrame(); }

private:
    Routine SwapSymbols(Locks locks);
    void SwapSymbolsInReel(const SlotReelStrategy& reel);

    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
    Handle<Strategies::SwapSymbolStrategy> SwapSymbolStrategy;
    std::string SymbolName;        // if empty, each symbol is replaced with a random symbol from the strip
    std::string SymbolNameToCheck; // if not empty, only symbols with this name are replaced
    bool SwapOnHide = true;        // if false, symbols are swapped in Run()
};

} // namespace ZodaDerira2::Strategies
