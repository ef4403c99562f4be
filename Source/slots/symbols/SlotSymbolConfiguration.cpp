#include "slots/symbols/SlotSymbolConfiguration.h"

namespace ZodaDerira2::Strategies {

void SlotSymbolConfiguration::Describe(DescriptionOf<SlotSymbolConfiguration>& type) {
    using Self = SlotSymbolConfiguration;
    type.Base<IgnoringStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, SlotSymbolTemplate, SpinMetaDataModelStrategyName, AdditionalSymbolNames,
            AlwaysIgnoredSubStrategies)
    type.Property("CommonSubStrategies", &Self::GetCommonSubStrategies, &Self::AddCommonSubStrategies);
}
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
