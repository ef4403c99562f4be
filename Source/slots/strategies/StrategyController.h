#pragma once
// Creates the strategies of a stage from its configuration.
//
//     StageStrategies strategies = game.Service<StrategyController>().Process(stage, node);    // as children of `node`
//     AViewStrategy* reels = game.Service<StrategyController>().Find("Reels");
//
// Unknown types, keys and strategies are skipped with a warning in the log. Objects with the configured tags can be
// created later than the strategies.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

using StageStrategies = Dictionary<std::string, Handle<AViewStrategy>>;

class StrategyController : public Object {
public:
    explicit StrategyController(SlotGame& game) : _game(game) {}

    StageStrategies Process(const StageConfig& stage, SceneObject& node);
    AViewStrategy* Find(std::string_view name) const; // searches the latest stage; null if not found
    // Adds a strategy that a script has created.
    void Add(const std::string& name, AViewStrategy& strategy) { _latest[name] = &strategy; }
    Ref<AViewStrategy> Make(const Type& type) const; // creates a strategy that isn't part of a stage yet
    void LinkTaggedObjects(const SceneObject& made); // links tagged objects below `made` to waiting strategies
    // Logs each configured tag that no object has yet, but only once. If `node` isn't null, only checks the strategies
    // directly below `node`.
    void LogMissingTags(const SceneObject* node = nullptr);

private:
    struct MissingTag {
        std::string tag;
        Handle<AViewStrategy> strategy;
        std::string key;
        bool isLogged = false;
    };
    Ref<AViewStrategy> Make(const std::string& name, const StrategyConfig& config);
    void ReadMetaData(AViewStrategy& strategy, const JsonObject& metaData) const;
    void LinkTags(AViewStrategy& strategy, const JsonObject& tags);
    static void LinkStrategies(AViewStrategy& strategy, const JsonObject& links, const StageStrategies& all);

    SlotGame& _game;
    StageStrategies _latest;
    std::vector<MissingTag> _missingTags;
};

} // namespace ZodaDerira2
