#pragma once
// Models for symbols that hold a value while the other symbols respin, and for their final payout.
//
//     const auto values = game.Models.Get<SymbolValueModelStrategy>("SymbolValueModelStrategy");
//     if (const QuorrixSymbolValues* value = values->Find(reel, row)) value->PotentialChips …
#include "runtime/collections/Dictionary.h"
#include "runtime/numbers/Decimal.h"
#include "slots/model/AModelStrategy.h"

namespace ZodaDerira2::ModelStrategies {

struct QuorrixSymbolValues {
    static void Describe(DescriptionOf<QuorrixSymbolValues>& type);
    std::vector<int32_t> ReelPosition{0, 0}; // [reel, row]
    std::vector<int64_t> PotentialBonusValue, PotentialChips;
    std::vector<int32_t> SymbolDimensions{0, 0}; // [columns, rows] if the symbol is larger than one cell
};

struct QuorrixSymbolValueModelDTO {
    static void Describe(DescriptionOf<QuorrixSymbolValueModelDTO>& type);
    Dictionary<std::string, ModelStrategies::QuorrixSymbolValues> QuorrixSymbolValues; // keyed by "reel,row"
};

// The values of one symbol as a list of rows: position, bonus, chips, and optionally the size.
using SymbolValueRows = std::vector<std::vector<int64_t>>;

class SymbolValueModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<SymbolValueModelStrategy>& type);
    const QuorrixSymbolValues* Find(int32_t reel, int32_t row) const; // null if the position has no value
    std::vector<QuorrixSymbolValues> Balls;
    QuorrixSymbolValueModelDTO BallsByPosition() const; // `Balls` keyed by "reel,row", for scripts

protected:
    void Add(const SymbolValueRows& rows);
};

class QuorrixSymbolValueModelStrategy final : public SymbolValueModelStrategy {
public:
    static void Describe(DescriptionOf<QuorrixSymbolValueModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override;
    std::vector<SymbolValueRows> Entries;
};

struct QuorrixEndGameValues {
    static void Describe(DescriptionOf<QuorrixEndGameValues>& type);
    Decimal WinBalanceTotal;
    // For a jackpot, the bonus row contains the jackpot's level and chips.
    std::vector<SymbolValueRows> ReelRowAndLevelWinBalancesOrDirectChips;
    bool ReturningToFreeSpin = false;
};
class QuorrixEndGameSymbolValueModelStrategy final : public SymbolValueModelStrategy {
public:
    static void Describe(DescriptionOf<QuorrixEndGameSymbolValueModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override; // adds to "TotalPayout", and sends "NTierJackpotWin" for each jackpot
    std::vector<QuorrixEndGameValues> OnEndWin;
};

class QuorrixRespinsStateModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<QuorrixRespinsStateModelStrategy>& type);
    void ProcessData() override; // sets the value "RespinsRemaining"
    std::optional<int32_t> RespinsAhead;
    std::vector<int32_t> PossibleResetRespinCountTo;
};

struct QuorrixWinType {
    static void Describe(DescriptionOf<QuorrixWinType>& type);
    std::string WinType;
    int64_t WinAmount = 0;
};
class QuorrixSymbolLocksModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<QuorrixSymbolLocksModelStrategy>& type);
    Dictionary<int32_t, QuorrixWinType> WinTypes;
};

} // namespace ZodaDerira2::ModelStrategies
