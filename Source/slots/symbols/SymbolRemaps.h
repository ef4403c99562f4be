#pragma once
// Strategies that replace the symbols given by the reply. A symbol calls them in configuration order, and passes each
// the name that the previous one returned.
#include "slots/symbols/ASlotSymbolSubStrategy.h"

namespace ZodaDerira2::Strategies {

// Replaces the symbols in the stage's "TransformSymbolName" with the symbol that the reply specifies. Then applies the
// value "SymbolRemaps": if it maps the symbol "A" to "B", "A" is shown as "AB".
class SymbolRemaps : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolRemaps>& type);
    void Init(SlotSymbolStrategy& symbol) override;
    std::string RemapSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) final;

protected:
    virtual std::string RemapTransformSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) const;
    // Returns whether the symbol is in the stage's "TransformSymbolName", or `byDefault` if the stage has no such list.
    bool IsTransformed(const std::string& symbolName, bool byDefault) const;

private:
    void UseDefaultSymbol(const Words& words);

    std::string TransformSymbolModelName; // alias of the model; usually its class name
    std::string DefaultSymbolName;        // shown for all transformed symbols after "UseDefaultSymbol true"
    bool _usesDefault = false;
    // A copy of the stage's "TransformSymbolName", because the reels may still be spinning when the next stage begins.
    std::optional<Words> _transformed;
};

// Replaces symbols according to the pairs in SymbolsToRemap. For a symbol that isn't in a pair, the number in its name
// selects one of the symbols that the reply lists for the reel: "MYSTERY_2" becomes the third one. On a stage without a
// "TransformSymbolName", this applies to all symbols with a number.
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

// Replaces symbols according to the value "SymbolTransformations", a list of vectors. Each vector contains the index of
// a symbol and the index of its replacement.
class GenericSymbolRemaps final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<GenericSymbolRemaps>& type);
    std::string RemapSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) override;
};

} // namespace ZodaDerira2::Strategies
