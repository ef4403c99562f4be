#pragma once
// The view of a slot machine. This component is on the root object of the machine's art, and shows the current stage.
// StageController.h lists the events that the view handles.
//
//     GameViewController& view = root.Add<GameViewController>();
//     view.Open();
//     while (!view.IsInitialized()) co_await NextFrame();           // until a strategy calls InitializationComplete
//     view.Close();
#include "slots/stages/StageView.h"

namespace ZodaDerira2 {

class GameViewController : public StageView {
public:
    static void Describe(DescriptionOf<GameViewController>& type);

    void Open();
    void Close(); // sends ON_DESTROY to the machine
    bool IsInitialized() const noexcept { return _isInitialized; }
    bool IsLoading() const { return GetWorld().Routines.IsRunning(_showRoutine); }
    bool IsInSequence() const; // whether the stage or a transition is running a sequence

private:
    void Handle_CHANGE_STATE(const Value& data) { ChangeStateOnEvent(CoreEvents::CHANGE_STATE, data); }
    void Handle_INIT_COMPLETE() { _isInitialized = true; }
    void Handle_LOAD_VIEW_ASSETS(const Value& data);
    void Handle_UNLOAD_VIEW_ASSETS(const Value& data);
    Routine ShowStage(bool doesArtChange);
    Routine HideStage();

    Ref<SceneObject> topHudTemplate; // shown at the top, if the host enables the debug HUD
    EventsGroup _events;
    bool _isInitialized = false;
    RoutineId _showRoutine;
};

// Plays a transition over the view. The transition's art stays off-screen until its sequences send
// TRANSITION_STATE_INIT_COMPLETE.
class GenericTransitionView : public StageView {
public:
    static void Describe(DescriptionOf<GenericTransitionView>& type);
    void Open();

private:
    void Handle_CHANGE_TRANSITION_STATE(const Value& data) {
        ChangeStateOnEvent(CoreEvents::CHANGE_TRANSITION_STATE, data);
    }
    void Handle_LOAD_TRANSITION_ASSETS();
    void Handle_TRANSITION_STATE_INIT_COMPLETE();
    void Handle_UNLOAD_TRANSITION_ASSETS();
    Routine ShowTransition();
    void EndTransition();

    EventsGroup _events;
    RoutineId _showRoutine;
};

// Marks a state in the art of a transition. The machine's configuration defines what happens in that state.
class ViewState final : public Component {
public:
    static void Describe(DescriptionOf<ViewState>& type);
};

} // namespace ZodaDerira2
