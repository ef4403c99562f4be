#pragma once
// Show another symbol than the one that the reply names. A symbol asks them in the order of its configuration, each
// with what the one before has made of the name.
#include "slots/symbols/ASlotSymbolSubStrategy.h"

namespace ZodaDerira2::Strategies {

// Symbols that the stage's "TransformSymbolName" lists become the one that the reply chose. After that the value
// "SymbolRemaps" counts: a symbol in it is shown as "<its name><the other one's name>".
class SymbolRemaps : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolRemaps>& type);
    std::string RemapSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) final;

protected:
    virtual std::string RemapTransformSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) const;
    bool IsTransformed(const std::string& symbolName, bool withoutList) const; // on a stage that lists none

private:
    void UseDefaultSymbol(const Words& words);

    std::string TransformSymbolModelName; // the alias of the model; usually its class
    std::string DefaultSymbolName;        // for all of them, while a sequence wants it so
    bool _usesDefault = false;
};

// Pairs of names first. Then "MYSTERY_2" becomes the third symbol that the reply lists for the reel. A stage without a
// "TransformSymbolName" means all symbols with a number.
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

// By the value "SymbolTransformations", a list of vectors: the numbers of a symbol and of the one that is shown.
class GenericSymbolRemaps final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<GenericSymbolRemaps>& type);
    std::string RemapSymbolName(const SlotSymbolStrategy& symbol, const std::string& symbolName) override;
};

} // namespace ZodaDerira2::Strategies
