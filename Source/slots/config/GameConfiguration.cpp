#include "slots/config/GameConfiguration.h"

#include "runtime/text/Strings.h"

namespace ZodaDerira2 {

QZ_RECORD(StrategyConfig, Type, Tags, MetaData, Strategies)
QZ_RECORD(StateConfig, MetaData, EnterSequence, LeaveSequence, Transition)
QZ_RECORD(ReelStrips, Strips)
QZ_RECORD(ReelPaylines, Paylines)
QZ_RECORD(StageMetaDataConfig, EntryState, ReelStrips, TransformSymbolName, Paylines, SoundList, TemplatesToLoad,
          BundleToLoad, TemplateToLoad, TemplateToLoadAnchor)
QZ_RECORD(LuaStageConfig, Scripts, RegisterTypes, LuaScriptsBundleAndPath)
QZ_RECORD(StageConfig, InheritStages, MetaData, Strategies, States, LuaConfig, ExternalSequences)
QZ_RECORD(LuaGameConfig, Scripts, Models, ExternalLuaScriptsAndBundle)
QZ_RECORD(ModelConfig, ModelStrategies, Triggers, Overrides, Translations)
QZ_RECORD(GameDataConfig, EndpointKey, ShouldCallState, NumberOfPaylines, UnlockAllBetLines, IsHighRoller, SideWager,
          ShouldUseCostDescription, ApplyChargeTiersToWagers)
QZ_RECORD(GameConfiguration, Stages, Transitions, LuaShared, Models, GameData)

std::optional<std::vector<Words>> ReelStrips::GetStrip(std::string_view name) const {
    const Words* reels = Strips.Find(name);
    if (!reels) return std::nullopt;
    std::vector<Words> symbols;
    for (const std::string& reel : *reels) {
        const auto names = Split(reel, ',');
        symbols.emplace_back(names.begin(), names.end());
    }
    return symbols;
}

std::vector<std::vector<int32_t>> ReelPaylines::PaylineList() const {
    std::vector<std::vector<int32_t>> lines;
    for (const std::string& line : Paylines) {
        std::vector<int32_t>& rows = lines.emplace_back();
        for (const std::string_view row : Split(line, ',')) rows.push_back(Parse<int32_t>(row));
    }
    return lines;
}

Dictionary<std::string, Words> StageMetaDataConfig::GetTemplatesToLoad() const {
    Dictionary<std::string, Words> all = TemplatesToLoad;
    if (BundleToLoad.empty() || TemplateToLoad.empty()) return all;
    Words& templates = all[std::string_view(BundleToLoad).substr(BundleToLoad.rfind('/') + 1)];
    if (std::ranges::find(templates, TemplateToLoad) == templates.end()) templates.push_back(TemplateToLoad);
    return all;
}

} // namespace ZodaDerira2
