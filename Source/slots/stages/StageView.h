#pragma once
// Shows a stage or a transition: its art, its strategies, and the machine of its states.
//
//     co_await LoadArt(*stage.MetaData);
//     BuildStage(stage);
//     StartStates(stage);
//     UnloadStage();                       // the strategies go with the frame: one of them may have asked for it
#include "slots/stages/StateMachine.h"

namespace ZodaDerira2 {

class StageView : public Component {
public:
    static void Describe(DescriptionOf<StageView>& type) { type.Base<Component>(); }

    const StageStrategies& Strategies() const noexcept { return _strategies; }
    const Sequences& StageSequences() const noexcept { return _sequences; }
    const std::vector<Handle<SceneObject>>& Art() const noexcept { return _art; }

protected:
    SlotGame& Game() const { return SlotGame::Of(*this); }

    Routine LoadArt(StageMetaDataConfig metaData, Vec3 position = {});
    void BuildStage(const StageConfig& stage);
    void StartStates(const StageConfig& stage);
    void ChangeStateOnEvent(CoreEvents event, const Value& data);

    void UnloadStage();
    void UnloadArt();

private:
    StageStrategies _strategies;
    Sequences _sequences;
    Handle<SceneObject> _node;
    Handle<StateMachine> _machine;
    std::vector<Handle<SceneObject>> _art;
};

} // namespace ZodaDerira2
