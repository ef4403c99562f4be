#pragma once
// Show a different symbol than the one that the reply names. A symbol calls them in the order of its configuration, and
// each gets the name that the one before has returned.
#include "slots/symbols/ASlotSymbolSubStrategy.h"

namespace ZodaDerira2::Strategies {

// First, the symbols in the stage's "TransformSymbolName" become the one that the reply chose. Then the value
// "SymbolRemaps" is applied: a symbol in it is shown as "<its name><the other one's name>".
class SymbolRemaps : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolRemaps>& type);
    void Init(SlotSymbolStrategy& symbol) override;
    std::string RemapSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) final;

protected:
    virtual std::string RemapTransformSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) const;
    bool IsTransformed(const std::string& symbolName, bool withoutList) const; // `withoutList`: result without a list

private:
    void UseDefaultSymbol(const Words& words);

    std::string TransformSymbolModelName; // the alias of the model; usually its class
    std::string DefaultSymbolName;        // for all of them, while a sequence has switched it on
    bool _usesDefault = false;
    std::optional<Words> _transformed; // "TransformSymbolName" of its own stage: the reels may turn until that has gone
};

// First replaces names by the pairs in SymbolsToRemap. If there is no pair, "MYSTERY_2" becomes the third symbol that
// the reply lists for the reel. On a stage without a "TransformSymbolName", this applies to all symbols with a number.
class SymbolRemapsPerReel final : public SymbolRemaps {
public:
    static void Describe(DescriptionOf<SymbolRemapsPerReel>& type);
    void Init(SlotSymbolStrategy& symbol) override;

protected:
    std::string RemapTransformSymbolName(const SlotSymbolStrategy& symbol,
                                         const std::string& symbolName) const override;

private:
    Words SymbolsToRemap; // from, to, from, to …
};

// Uses the value "SymbolTransformations", a list of vectors: the indexes of a symbol and of the one that is shown
// instead.
class GenericSymbolRemaps final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<GenericSymbolRemaps>& type);
    std::string RemapSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) override;
};

} // namespace ZodaDerira2::Strategies
