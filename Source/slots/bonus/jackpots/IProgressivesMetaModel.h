#pragma once
// The interface to the jackpot pools, implemented by the application that hosts the slot machines. A machine forwards
// the amounts from the server's replies to the pools, but displays the amounts that the pools return, because these
// grow between replies.
//
//     meta->UpdateProgressiveState({{"gold_1", {.Jackpot = Decimal(70000)}}}, true);
//     const Ref<IProgressivePool> pool = meta->GetProgressivePoolModel("gold_1");
//     label->_text = FormatNumber(pool->GetCurrentCreditsAmount());        // or for a bet: GetCurrentCreditsAmount(2)
//
// Implementations only need to override the pure virtual functions.
#include "runtime/collections/Dictionary.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/time/DateTime.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

enum class ProgressivePoolType : int32_t { FixedReset, MultiplyResetOnly, MultiplyResetAndIncrement, NTier };
void Describe(DescriptionOf<ProgressivePoolType>& type);

struct ProgressiveWinnerData {
    static void Describe(DescriptionOf<ProgressiveWinnerData>& type);
    bool ValueEquals(const ProgressiveWinnerData& other) const;
    std::optional<bool> IsAnonymous;
    std::string FirstName, LastName, FacebookId;
    Decimal WinAmount;
    DateTime CreatedDate;
};

struct ProgressivePoolStateData {
    static void Describe(DescriptionOf<ProgressivePoolStateData>& type);
    std::optional<Decimal> Jackpot = {};                        // the current amount
    std::optional<Decimal> ResetBaseValue = {};                 // the amount after a win
    Dictionary<int32_t, Decimal> ResetBaseValueByBetTiers = {}; // by index in the list of bets
    std::optional<Decimal> IncrementPool = {};
    ProgressivePoolType PoolType = ProgressivePoolType::FixedReset;
    bool IsStandalonePool = false; // whether the pool belongs only to this machine
    std::optional<Decimal> LifetimeWinAmount = {};
    std::optional<int32_t> LifetimeWinCount = {};
    std::vector<ProgressiveWinnerData> LastWinners = {};
    std::optional<bool> IsCurrentPlayerWinning = {}; // whether the player has just won this jackpot
    bool isTQNProgressive = false;
};
using ProgressivesStateData = Dictionary<std::string, ProgressivePoolStateData>; // by pool id

class IProgressivePool : public Object {
public:
    virtual std::string ProgressivePoolId() const = 0;
    virtual Decimal GetCurrentCreditsAmount() const = 0; // called many times per second
    virtual Decimal GetCurrentCreditsAmount(int32_t betTier) const = 0;
    virtual float OffsetMinTimeToUpdate() const { return 0; } // additional seconds between updates

    virtual void UpdatePoolData(const ProgressivePoolStateData&) {}
    virtual void UpdateAndProcessWinners(const ProgressivePoolStateData&) {}
    virtual std::vector<ProgressiveWinnerData> RecentWinners() const { return {}; }
    virtual std::vector<int32_t> QualifyingBetTiers() const { return {}; }
    virtual bool IsTqnProgressive() const { return false; }
};

class IProgressivesMetaModel : public Object {
public:
    using PoolListener = std::function<void(const std::string& pool, const ProgressiveWinnerData& winner, bool)>;

    virtual void UpdateProgressiveState(const ProgressivesStateData& progressiveState, bool initPools) = 0;
    // Returns the pool for any id that has been passed to UpdateProgressiveState().
    virtual Ref<IProgressivePool> GetProgressivePoolModel(const std::string& id) const = 0;

    virtual void AddToStartupProgressiveStateCache(const ProgressivesStateData&) {}
    virtual void ProgressiveDisplayUpdate() {}
    virtual std::optional<Routine> GetLobbyWidgetInstance(std::string, std::function<void(SceneObject&)>) { return {}; }
    virtual void SetPoolListeners(const std::vector<std::string>&, const PoolListener&) {}
    virtual void RemovePoolListeners(const std::vector<std::string>&, const PoolListener&) {}
    virtual std::vector<ProgressiveWinnerData> GetRecentWiners(const std::string&) const { return {}; }
    virtual std::optional<ProgressivePoolStateData> GetProgressivePoolStateData(const std::string&) const { return {}; }
};

// Passes `state` to `meta` and returns the pools in `state`, in the same order. Returns no pools if `meta` is null.
std::vector<Ref<IProgressivePool>> OpenPools(const Ref<IProgressivesMetaModel>& meta,
                                             const ProgressivesStateData& state);

} // namespace ZodaDerira2
