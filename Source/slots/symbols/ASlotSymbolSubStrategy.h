#pragma once
// The base class of strategies that extend the symbols on the reels, for example with an overlay, an animation or a
// different look. A symbol calls its sub-strategies in configuration order. Many symbols can share a sub-strategy, so
// it must store its data separately for each symbol.
//
//     class SymbolGlow final : public ASlotSymbolSubStrategy {
//     public:
//         static void Describe(DescriptionOf<SymbolGlow>& type);
//         Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
//     };
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotSymbolStrategy;

class ASlotSymbolSubStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ASlotSymbolSubStrategy>& type);
    static constexpr const char* AllSymbolsName = "All";

    virtual void Init(SlotSymbolStrategy&) {} // called once for each symbol
    virtual void ShowSymbolOverlay(SlotSymbolStrategy&) {}
    virtual void HideSymbolOverlay(SlotSymbolStrategy&) {}
    virtual Routine ShowHighlight(SlotSymbolStrategy&) { co_await NextFrame(); }
    virtual Routine HideHighlight(SlotSymbolStrategy&) { co_await NextFrame(); }
    virtual Routine CleanUp(SlotSymbolStrategy&) { co_await NextFrame(); }
    virtual std::string RemapSymbolName(const SlotSymbolStrategy&, const std::string& symbolName) { return symbolName; }
    virtual void SwapEffect(const Words&) {}
    virtual void OnSpinStop(SlotSymbolStrategy&) {}
    virtual void OnSpinStart(SlotSymbolStrategy&) {}

    // Whether SymbolNames contains the symbol's current name, or begins with "All".
    bool AppliesTo(const SlotSymbolStrategy& symbol) const;
    void AddToSymbolNames(const Words& names);
    void RemoveFromSymbolNames(const Words& names);

    std::string ObjectName; // only used by derived classes
    Words SymbolNames;      // the affected symbols, or "All"
};

} // namespace ZodaDerira2::Strategies
