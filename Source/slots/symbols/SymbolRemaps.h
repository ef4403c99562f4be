#pragma once
// Strategies that replace the symbols that the reply names. A symbol calls them in the order of its configuration, and
// each gets the name that the previous one has returned.
#include "slots/symbols/ASlotSymbolSubStrategy.h"

namespace ZodaDerira2::Strategies {

// First, the symbols in the stage's "TransformSymbolName" become the one that the reply chose. Then the value
// "SymbolRemaps" is applied: if it maps the symbol "A" to "B", "A" is shown as "AB".
class SymbolRemaps : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolRemaps>& type);
    void Init(SlotSymbolStrategy& symbol) override;
    std::string RemapSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) final;

protected:
    virtual std::string RemapTransformSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) const;
    // Returns `withoutList` if the stage has no "TransformSymbolName".
    bool IsTransformed(const std::string& symbolName, bool withoutList) const;

private:
    void UseDefaultSymbol(const Words& words);

    std::string TransformSymbolModelName; // the alias of the model; usually its class
    std::string DefaultSymbolName;        // replaces the transformed symbols after "UseDefaultSymbol true"
    bool _usesDefault = false;
    // The stage's "TransformSymbolName", copied because the reels may still turn when the next stage begins.
    std::optional<Words> _transformed;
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
