#pragma once
// The configuration of a slot machine, read from its JSON document and all included documents (ConfigDocuments.h).
//
//     const StageConfig* stage = game.Configuration.Stages.Find("Entry");
//     const StateConfig& idle = stage->States.At("Idle");            // idle.EnterSequence, idle.Transition
//
// The members are named after the keys in the document.
#include "runtime/collections/Dictionary.h"
#include "runtime/json/JsonValue.h"
#include "slots/strategies/Words.h"

namespace ZodaDerira2 {

struct StrategyConfig {
    static void Describe(DescriptionOf<StrategyConfig>& type);
    std::string Type;      // the class, without its namespace
    JsonObject Tags;       // property → tags of scene objects
    JsonObject MetaData;   // property → value
    JsonObject Strategies; // property → names of other strategies of the stage
};

struct StateConfig {
    static void Describe(DescriptionOf<StateConfig>& type);
    Dictionary<std::string, std::string> MetaData;
    Words EnterSequence, LeaveSequence;
    Dictionary<std::string, std::string> Transition; // event → state
};

struct ReelStrips {
    static void Describe(DescriptionOf<ReelStrips>& type);
    Dictionary<std::string, Words> Strips; // name → one string per reel, with its symbols separated by commas
    std::optional<std::vector<Words>> GetStrip(std::string_view name) const; // the symbols of each reel
};

struct ReelPaylines {
    static void Describe(DescriptionOf<ReelPaylines>& type);
    Words Paylines;                                        // one string per line: comma-separated rows on the reels
    std::vector<std::vector<int32_t>> PaylineList() const; // Paylines as numbers
};

struct StageMetaDataConfig {
    static void Describe(DescriptionOf<StageMetaDataConfig>& type);
    std::string EntryState;
    std::optional<ReelStrips> ReelStrips;
    std::optional<Words> TransformSymbolName;
    std::optional<ReelPaylines> Paylines;
    Dictionary<std::string, Words> SoundList;
    Dictionary<std::string, Words> TemplatesToLoad; // bundle → templates of the art that is shown during the stage
    std::string BundleToLoad, TemplateToLoad;       // the stage's main art
    std::string TemplateToLoadAnchor;               // the main art's position, such as "UpperLeft"; default: centre

    Dictionary<std::string, Words> GetTemplatesToLoad() const; // including the main art
};

struct LuaStageConfig {
    static void Describe(DescriptionOf<LuaStageConfig>& type);
    std::optional<Words> Scripts;
    Words RegisterTypes;
    std::optional<Words> LuaScriptsBundleAndPath;
};

// A self-contained part of the game, or a transition that is shown between two such parts.
struct StageConfig {
    static void Describe(DescriptionOf<StageConfig>& type);
    Words InheritStages; // earlier stages take precedence over later ones
    std::optional<StageMetaDataConfig> MetaData;
    Dictionary<std::string, StrategyConfig> Strategies;
    Dictionary<std::string, StateConfig> States;
    std::optional<LuaStageConfig> LuaConfig;
    Dictionary<std::string, Words> ExternalSequences; // sequences that don't belong to a state
};

struct LuaGameConfig {
    static void Describe(DescriptionOf<LuaGameConfig>& type);
    Words Scripts;
    std::optional<Words> Models;
    Dictionary<std::string, std::string> ExternalLuaScriptsAndBundle; // script → bundle, if not the game's own bundle
};

// Lines that define how the host's replies are converted to models (model/ComponentModel.h).
struct ModelConfig {
    static void Describe(DescriptionOf<ModelConfig>& type);
    Words ModelStrategies, Triggers, Overrides, Translations;
};

struct GameDataConfig {
    static void Describe(DescriptionOf<GameDataConfig>& type);
    std::string EndpointKey;
    bool ShouldCallState = true; // whether to request the state of the game from the host before the game starts
    int32_t NumberOfPaylines = 0;
    bool UnlockAllBetLines = false, IsHighRoller = false;
    int32_t SideWager = 0;
    bool ShouldUseCostDescription = false, ApplyChargeTiersToWagers = false;
};

struct GameConfiguration {
    static void Describe(DescriptionOf<GameConfiguration>& type);
    Dictionary<std::string, StageConfig> Stages, Transitions;
    std::optional<LuaGameConfig> LuaShared;
    ModelConfig Models;
    GameDataConfig GameData;
};

} // namespace ZodaDerira2
