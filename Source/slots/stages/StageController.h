#pragma once
// Keeps track of a slot machine's current stage, and changes it with or without a transition.
//
//     game.Events->DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Bonus", "FadeOut"});
//     const StageConfig* stage = game.Service<StageController>().GetCurrentStage();
//
// A machine starts in the stage "Entry" once its model and its view are ready. During a change of stage, this class and
// the views exchange the following events:
//     LOAD_TRANSITION_ASSETS → TRANSITION_STATE_ENTER_COMPLETE              with a transition: covers the screen
//     UNLOAD_VIEW_ASSETS → UNLOAD_VIEW_ASSETS_COMPLETE → LOAD_VIEW_ASSETS
//     TRANSITION_STATE_LEAVE_COMPLETE → UNLOAD_TRANSITION_ASSETS            with a transition
// The data of UNLOAD_VIEW_ASSETS and LOAD_VIEW_ASSETS is a bool: whether the art changes.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

class StageController : public Object {
public:
    explicit StageController(SlotGame& game);

    void ChangeStage(const std::string& stage, const std::string& transition, bool shouldUnloadAssets);

    bool IsModelReady() const noexcept { return _isModelReady; }
    // The following pointers are null if there is no such stage or transition.
    const StageConfig* GetCurrentStage() const { return _game.Configuration.Stages.Find(_currentStage); }
    const StageMetaDataConfig* CurrentMetaData() const;
    const StageConfig* GetPreviousStage() const { return _game.Configuration.Stages.Find(_previousStage); }
    const StageConfig* GetCurrentTransition() const { return _game.Configuration.Transitions.Find(_transition); }
    const std::string& CurrentStageName() const noexcept { return _currentStage; }
    const std::string& CurrentTransitionName() const noexcept { return _transition; }

private:
    void Handle_CHANGE_STAGE(const Value& data);
    void Handle_MODEL_READY();
    void Handle_VIEW_READY();
    void Handle_TRANSITION_STATE_ENTER_COMPLETE();
    void Handle_TRANSITION_STATE_LEAVE_COMPLETE();
    void Handle_UNLOAD_VIEW_ASSETS_COMPLETE();
    void Handle_LOAD_VIEW_ASSETS_READY() { _isArtComplete = true; }
    void Handle_ON_DESTROY() { _events.UnRegisterAll(); }
    void BeginWhenReady();

    SlotGame& _game;
    EventsGroup _events;
    std::string _currentStage, _previousStage, _transition;
    bool _isModelReady = false, _isViewReady = false;
    bool _doesArtChange = false;
    bool _isWaitingToUnload = false;
    bool _isArtComplete = true; // false while art is loading, because the next stage can't keep incomplete art
};

} // namespace ZodaDerira2
