#pragma once
// The base class of strategies that add something to the symbols of the reels: an overlay, an animation, another look.
// A symbol calls its sub-strategies in the order of its configuration. One sub-strategy may serve many symbols, so it
// stores data for each symbol separately.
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

    virtual void Init(SlotSymbolStrategy&) {} // once for each symbol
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
    bool IsAbout(const SlotSymbolStrategy& symbol) const;
    void AddToSymbolNames(const Words& names);
    void RemoveFromSymbolNames(const Words& names);

    std::string ObjectName; // for derived classes
    Words SymbolNames;      // the symbols to which it applies; "All" for every symbol
};

} // namespace ZodaDerira2::Strategies
