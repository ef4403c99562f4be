#pragma once
// Models for changes to the symbols: replacements, locked and covered reels, and multipliers.
#include "slots/model/BitMask.h"
#include "slots/model/PlainModels.h"

namespace ZodaDerira2::ModelStrategies {

class SymbolRemapsToWildModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<SymbolRemapsToWildModelStrategy>& type);
    void ProcessData() override; // sets the value "SymbolRemaps": symbol → replacement
    std::optional<int32_t> SymbolIDAsWild;
    Numbers CurrentSymbolsAsWild;
};

class TransformSymbolModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<TransformSymbolModelStrategy>& type);
    void ProcessData() override;
    std::optional<int32_t> TransformSymbolTargetIndex, TransformSymbolTargetSymbolIndex; // a reply contains one of them
    std::optional<int32_t> processedTransformTargetSymoblIndex; // the symbol that replaces others
};
class TransformSymbolSourceTargetPairModelStrategy final : public TransformSymbolModelStrategy {
public:
    static void Describe(DescriptionOf<TransformSymbolSourceTargetPairModelStrategy>& type);
    void ProcessData() override;
    Numbers TransformSymbolRemaps;
};
class TransformSymbolArrayModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<TransformSymbolArrayModelStrategy>& type);
    void ProcessData() override;
    std::optional<Numbers> TransformSymbolTargetIndex, TransformSymbolTargetSymbolIndex;
    std::optional<Numbers> processedTransformTargetSymoblIndex;
};

QZ_PLAIN_MODEL(TransformSymbolPerReelModelStrategy, false, NumberRows PerColumnTransform)
QZ_PLAIN_MODEL(TransformSymbolRemapsModelStrategy, false, std::vector<NumberRows> TransformSymbolRemaps)
QZ_PLAIN_MODEL(TransformSymbolIndexRemapsModelStrategy, false, Numbers TransformSymbolIndexRemaps)
QZ_PLAIN_MODEL(SymbolWildMultiplierModelStrategy, true, std::vector<NumberRows> WildMultipliersAtIndexPosition)
QZ_PLAIN_MODEL(BackgroundNudgeModelStrategy, false, NumberRows ReelsBySymbolIndexAbove, ReelsBySymbolIndexBelow)

struct ReelMultiplier {
    static void Describe(DescriptionOf<ReelMultiplier>& type);
    int32_t reel = 0, mulitplier = 1;
};
struct ReelLock {
    static void Describe(DescriptionOf<ReelLock>& type);
    int32_t reel = 0;
    Numbers lockRows;
};
struct ProcessedOverlayState {
    static void Describe(DescriptionOf<ProcessedOverlayState>& type);
    static constexpr int32_t CENTER_REEL = 2;
    std::vector<ReelMultiplier> ExpandingSymbolOverlay;            // reels covered by a single symbol
    std::vector<ReelLock> StickySymbolOverlay;                     // rows whose symbols stay in place
    BitMask ExpandingSymbolReelsEnabled, StickySymbolReelsEnabled; // the reels in the lists above
};
class OverlayModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<OverlayModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override;
    std::vector<NumberRows> PerReelPossibleCoinLocksPossibleMultiplier;
    Numbers CenterReelHorseLockRows;
    ProcessedOverlayState processedOverlay;
};

class ReelColumnLockModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<ReelColumnLockModelStrategy>& type);
    bool IsLocked(int32_t reelIndex) const;
    // Returns the locked reels, limited to `range` if it is set.
    Numbers GetOverlayReels(const std::optional<Numbers>& range = {}) const;
    int32_t GetOverlayReelIndexMultiplier(int32_t reelIndex, int32_t multiplierIndex) const; // 0 if it doesn't exist
    NumberRows PossibleColumnLocks; // multipliers of each reel; a reel without multipliers isn't locked
};

struct RevealOutcome {
    static void Describe(DescriptionOf<RevealOutcome>& type);
    NumberRows PerReelRowIndicesForOverlay;
    Numbers PossibleMultiplier;
    std::vector<std::string> Aux; // additional data, such as the revealed symbol
};
class RevealOutcomesModelStrategy final : public AModelStrategy {
public:
    // Returns the first outcome in the last reply, or an empty one if there is none.
    static RevealOutcome FirstOutcomeOf(const SlotGame& game);
    static void Describe(DescriptionOf<RevealOutcomesModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override; // sets the value "ReavealOutcomePossibleMultiplier"
    std::vector<RevealOutcome> PossibleWildFeature;
};

struct SingleMultiplierModelStrategy {
    static void Describe(DescriptionOf<SingleMultiplierModelStrategy>& type);
    std::optional<int32_t> ReelIndex, RowIndex, Multiplier;
};
class SymbolMultiplierModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<SymbolMultiplierModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override;
    std::vector<NumberRows> PossibleMultipliers; // lists of [multiplier, reel, row]
    std::vector<SingleMultiplierModelStrategy> processedMultipliers;
};

// The next two models set the value "WinMultiplier".
class CurrentMultiplierModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<CurrentMultiplierModelStrategy>& type);
    void ProcessData() override;
    std::optional<int32_t> CurrentMultiplier;
};
class MultipliersStruckModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<MultipliersStruckModelStrategy>& type);
    void ProcessData() override;
    Numbers MultipliersStruck;
};

} // namespace ZodaDerira2::ModelStrategies
