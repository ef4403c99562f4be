#pragma once
// The base class of views that show a stage or a transition, with its art, strategies and state machine.
//
//     co_await LoadArt(*stage.MetaData);
//     BuildStage(stage);
//     StartStates(stage);
//     UnloadStage();                       // strategies may call this: they live until the end of the frame
#include "slots/stages/StateMachine.h"

namespace ZodaDerira2 {

class StageView : public Component {
public:
    static void Describe(DescriptionOf<StageView>& type) { type.Base<Component>(); }

    const StageStrategies& Strategies() const noexcept { return _strategies; }
    // Returns the sequences of the current stage or of a stage that it inherits from. Both use the current stage's
    // strategies. Returns null for any other stage.
    const Sequences* SequencesOf(const std::string& stage);
    void AddStrategy(const std::string& name, AViewStrategy& strategy);
    void RemoveStrategy(const std::string& name); // throws if there is no such strategy
    void AddState(const std::string& name, std::unique_ptr<IState> state) const;
    const std::vector<Handle<SceneObject>>& Art() const noexcept { return _art; }

protected:
    SlotGame& Game() const { return SlotGame::Of(*this); }

    Routine LoadArt(StageMetaDataConfig metaData, Vec3 position = {});
    void BuildStage(const StageConfig& stage);
    void StartStates(const StageConfig& stage);
    void ChangeStateOnEvent(CoreEvents event, const Value& data);

    void StopStage(); // immediately ends everything that runs in the stage
    void UnloadStage();
    void UnloadArt();

private:
    StageStrategies _strategies;
    Sequences _sequences;
    Dictionary<std::string, Sequences> _inheritedSequences; // parsed on first use
    Handle<SceneObject> _node;
    Handle<StateMachine> _machine;
    std::vector<Handle<SceneObject>> _art;
};

} // namespace ZodaDerira2
