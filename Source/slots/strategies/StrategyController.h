#pragma once
// Makes the strategies of a stage from its configuration.
//
//     StageStrategies strategies = game.Service<StrategyController>().Process(stage, node);    // as children of `node`
//     AViewStrategy* reels = game.Service<StrategyController>().Find("Reels");
//
// Unknown types, keys and strategies are skipped, and the log says so. Objects with the configured tags may be added
// later.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

using StageStrategies = Dictionary<std::string, Handle<AViewStrategy>>;

class StrategyController : public Object {
public:
    explicit StrategyController(SlotGame& game) : _game(game) {}

    StageStrategies Process(const StageConfig& stage, SceneObject& node);
    AViewStrategy* Find(std::string_view name) const; // of the stage that was created last; null if there is none
    void Add(const std::string& name, AViewStrategy& strategy) { _latest[name] = &strategy; } // made by a script
    Ref<AViewStrategy> Make(const Type& type) const; // it belongs to the machine, but not yet to its stage
    void FillTags(const SceneObject& made);          // links objects that strategies wait for (scene/ArtComponent.h)
    // Logs each tag that a strategy still waits for, but only once. `node`: only checks the strategies directly below
    // it.
    void LogMissingTags(const SceneObject* node = nullptr);

private:
    struct Waiting {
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
    std::vector<Waiting> _waiting;
};

} // namespace ZodaDerira2
