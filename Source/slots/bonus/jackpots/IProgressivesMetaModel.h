#pragma once
// The interface to the jackpots, which the program around the slot machines keeps. A machine passes on the amounts from
// the server's replies, but shows the amount that the pool returns, which grows between replies.
//
//     meta->UpdateProgressiveState({{"gold_1", {.Jackpot = Decimal(70000)}}}, true);
//     const Ref<IProgressivePool> pool = meta->GetProgressivePoolModel("gold_1");
//     label->_text = FormatNumber(pool->GetCurrentCreditsAmount());           // or at a bet: GetCurrentCreditsAmount(2)
//
// Machines only call the functions that have no default here.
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
    Dictionary<int32_t, Decimal> ResetBaseValueByBetTiers = {}; // by the bet's index in the list of bets
    std::optional<Decimal> IncrementPool = {};
    ProgressivePoolType PoolType = ProgressivePoolType::FixedReset;
    bool IsStandalonePool = false; // only for this machine
    std::optional<Decimal> LifetimeWinAmount = {};
    std::optional<int32_t> LifetimeWinCount = {};
    std::vector<ProgressiveWinnerData> LastWinners = {};
    std::optional<bool> IsCurrentPlayerWinning = {}; // the player has just won it
    bool isTQNProgressive = false;
};
using ProgressivesStateData = Dictionary<std::string, ProgressivePoolStateData>; // by the pool's id

class IProgressivePool : public Object {
public:
    virtual std::string ProgressivePoolId() const = 0;
    virtual Decimal GetCurrentCreditsAmount() const = 0; // called many times a second
    virtual Decimal GetCurrentCreditsAmount(int32_t betTier) const = 0;
    virtual float OffsetMinTimeToUpdate() const { return 0; } // additional seconds between two updates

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
    // Returns the pool for any id that UpdateProgressiveState() has received.
    virtual Ref<IProgressivePool> GetProgressivePoolModel(const std::string& id) const = 0;

    virtual void AddToStartupProgressiveStateCache(const ProgressivesStateData&) {}
    virtual void ProgressiveDisplayUpdate() {}
    virtual std::optional<Routine> GetLobbyWidgetInstance(std::string, std::function<void(SceneObject&)>) { return {}; }
    virtual void SetPoolListeners(const std::vector<std::string>&, const PoolListener&) {}
    virtual void RemovePoolListeners(const std::vector<std::string>&, const PoolListener&) {}
    virtual std::vector<ProgressiveWinnerData> GetRecentWiners(const std::string&) const { return {}; }
    virtual std::optional<ProgressivePoolStateData> GetProgressivePoolStateData(const std::string&) const { return {}; }
};

// Passes the state to `meta`, and returns that state's pools in the same order. Returns no pools if `meta` is null.
std::vector<Ref<IProgressivePool>> OpenPools(const Ref<IProgressivesMetaModel>& meta,
                                             const ProgressivesStateData& state);

} // namespace ZodaDerira2
