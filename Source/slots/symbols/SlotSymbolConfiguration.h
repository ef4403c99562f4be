#pragma once
// The shared configuration of a machine's symbols: their looks and sub-strategies.
//
//     "Symbols": {"Type": "SlotSymbolConfiguration", "Tags": {"SlotSymbolTemplate": "SymbolArt"},
//                 "Strategies": {"CommonSubStrategies": ["Glow"]}}
//
// SlotSymbolTemplate contains a "look" for each symbol: a child object with the symbol's name. If a sequence makes the
// configuration ignore a sub-strategy, all symbols ignore it.
#include "slots/strategies/IgnoringStrategy.h"
#include "slots/symbols/ASlotSymbolSubStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotSymbolConfiguration final : public IgnoringStrategy {
public:
    static void Describe(DescriptionOf<SlotSymbolConfiguration>& type);

    using SubStrategies = std::vector<Handle<ASlotSymbolSubStrategy>>;
    const SubStrategies& GetCommonSubStrategies() const { return CommonSubStrategies; }
    void AddCommonSubStrategies(const SubStrategies& others); // skips strategies that are already in the list
    void SetIgnoredSubStrategies(const Words& names) override;

    Handle<SceneObject> SlotSymbolTemplate;
    std::string SpinMetaDataModelStrategyName; // alias of the model with the symbol names; usually its class name
    SubStrategies CommonSubStrategies;         // called after a symbol's own sub-strategies
    Words AdditionalSymbolNames;               // names of additional looks that never occur in replies
    Words AlwaysIgnoredSubStrategies;          // added to every list passed to SetIgnoredSubStrategies
};

// Lets the application that hosts the machine add sub-strategies without changing the machine's own configuration.
class MetaCoreSlotSymbolConfig final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<MetaCoreSlotSymbolConfig>& type);
    void FinalizeStrategy() override;

private:
    Handle<SlotSymbolConfiguration> SlotSymbolConfig;
    SlotSymbolConfiguration::SubStrategies MetaCoreSubStrategies;
    Words AlwaysIgnoredSubStrategies;
};

} // namespace ZodaDerira2::Strategies
