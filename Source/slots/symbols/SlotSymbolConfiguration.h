#pragma once
// The configuration that the symbols of a machine share: their looks and sub-strategies.
//
//     "Symbols": {"Type": "SlotSymbolConfiguration", "Tags": {"SlotSymbolTemplate": "SymbolArt"},
//                 "Strategies": {"CommonSubStrategies": ["Glow"]}}
//
// The template has a child for each symbol, with the symbol's name: the symbol's "look". If a sequence makes the
// configuration ignore a sub-strategy, all symbols ignore it.
#include "slots/strategies/IgnoringStrategy.h"
#include "slots/symbols/ASlotSymbolSubStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotSymbolConfiguration final : public IgnoringStrategy {
public:
    static void Describe(DescriptionOf<SlotSymbolConfiguration>& type);

    using SubStrategies = std::vector<Handle<ASlotSymbolSubStrategy>>;
    const SubStrategies& GetCommonSubStrategies() const { return CommonSubStrategies; }
    void AddCommonSubStrategies(const SubStrategies& others); // only those that it doesn't have yet
    void SetIgnoredSubStrategies(const Words& names) override;

    Handle<SceneObject> SlotSymbolTemplate;
    std::string SpinMetaDataModelStrategyName; // the alias of the model that names the symbols; usually its class
    SubStrategies CommonSubStrategies;         // symbols call them after their own sub-strategies
    Words AdditionalSymbolNames;               // names of further looks, which no reply contains
    Words AlwaysIgnoredSubStrategies;          // added to each list that SetIgnoredSubStrategies sets
};

// Lets the program around the machine add sub-strategies without changing the machine's own configuration.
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
