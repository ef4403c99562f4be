#include "slots/symbols/SlotSymbolConfiguration.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SlotSymbolConfiguration, IgnoringStrategy,
            (SlotSymbolTemplate, SpinMetaDataModelStrategyName, CommonSubStrategies, AdditionalSymbolNames), ())
QZ_STRATEGY(MetaCoreSlotSymbolConfig, AViewStrategy,
            (SlotSymbolConfig, MetaCoreSubStrategies, AlwaysIgnoredSubStrategies), ())

void SlotSymbolConfiguration::AddCommonSubStrategies(const SubStrategies& others) {
    for (const auto& other : others)
        if (std::ranges::find(CommonSubStrategies, other) == CommonSubStrategies.end())
            CommonSubStrategies.push_back(other);
}

void SlotSymbolConfiguration::SetIgnoredSubStrategies(const Words& names) {
    IgnoredSubStrategyNames = names;
    for (const std::string& name : AlwaysIgnoredSubStrategies)
        if (std::ranges::find(names, name) == names.end()) IgnoredSubStrategyNames.push_back(name);
}

void MetaCoreSlotSymbolConfig::FinalizeStrategy() {
    if (!SlotSymbolConfig) return;
    SlotSymbolConfig->AddCommonSubStrategies(MetaCoreSubStrategies);
    SlotSymbolConfig->AlwaysIgnoredSubStrategies = AlwaysIgnoredSubStrategies;
}

} // namespace ZodaDerira2::Strategies
