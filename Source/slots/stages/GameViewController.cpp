#include "slots/stages/GameViewController.h"

#include "slots/scene/SceneObjects.h"
#include "slots/scripts/LuaGameScriptsManager.h"
#include "slots/stages/StageController.h"

namespace ZodaDerira2 {

QZ_COMPONENT_IGNORING(GameViewController, StageView, (topHudTemplate), "topHudPortraitTemplate", "viewAnchorTemplate",
                      "touchEffectGO")
QZ_COMPONENT(GenericTransitionView, StageView)
QZ_COMPONENT(ViewState, Component)

void GameViewController::Open() {
    using Self = GameViewController;
    SlotGame& game = Game();
    game.View = &Owner();
    _events = EventsGroup(game.Events);
    _events.RegisterEvent(CoreEvents::CHANGE_STATE, HandlerOf(this, &Self::Handle_CHANGE_STATE));
    _events.RegisterEvent(CoreEvents::INIT_COMPLETE, HandlerOf(this, &Self::Handle_INIT_COMPLETE));
    _events.RegisterEvent(CoreEvents::LOAD_VIEW_ASSETS, HandlerOf(this, &Self::Handle_LOAD_VIEW_ASSETS));
    _events.RegisterEvent(CoreEvents::UNLOAD_VIEW_ASSETS, HandlerOf(this, &Self::Handle_UNLOAD_VIEW_ASSETS));

    if (topHudTemplate && game.Host->ShowDebugHUD())
        Build(game, *topHudTemplate, {.anchor = AnchorLocation::UpperCenter});
    const Ref<SceneObject> transition = New<SceneObject>();
    transition->Name = "TransitionView";
    transition->Place.anchorMin = {0, 0};
    transition->Place.anchorMax = {1, 1};
    transition->Place.size = {};
    transition->Place.depth = -100; // in front of the controls and celebrations, but behind dialogs
    transition->SetParent(&Owner());
    transition->Add<GenericTransitionView>().Open();

    game.Events->DispatchEvent(CoreEvents::UNLOCK_UI_CONTROLS);
    game.Events->DispatchEvent(CoreEvents::VIEW_READY);
}

void GameViewController::Close() {
    Game().Events->DispatchEvent(CoreEvents::ON_DESTROY);
    _events.UnRegisterAll();
}

bool GameViewController::IsInSequence() const {
    return std::ranges::any_of(Owner().GetAllBelow<StateMachine>(), &StateMachine::IsProcessing);
}

void GameViewController::Handle_LOAD_VIEW_ASSETS(const Value& data) {
    QzLogger::LogNormal("Slots", "GAME CONTROLLER : LOAD_VIEW_ASSETS");
    _showRoutine = StartRoutine(ShowStage(data.Is<bool>() && data.As<bool>()));
}

Routine GameViewController::ShowStage(bool doesArtChange) {
    SlotGame& game = Game();
    auto& scripts = game.Service<LuaGameScriptsManager>();
    const auto& stages = game.Service<StageController>();
    const StageConfig* stage = stages.GetCurrentStage();
    const RoutineId loading = stage ? game.StartRoutine(scripts.LoadStage(*stage)) : RoutineId();
    if (doesArtChange && stage && stage->MetaData) co_await LoadArt(*stage->MetaData);
    game.Events->DispatchEvent(CoreEvents::LOAD_VIEW_ASSETS_READY);
    co_await EndOfFrame(); // by then, the old stage's strategies have restored the art and been destroyed
    co_await NextFrame();
    if (!stage) co_return QzLogger::LogError("Slots", "{0} has no stage {1}.", game.Name, stages.CurrentStageName());
    BuildStage(*stage);
    game.Models.BeginProcessing();
    game.Events->DispatchEvent("StrategiesParsed", Strategies());
    co_await game.WhenEnded(loading);
    scripts.OpenStage(*this);
    StartStates(*stage);
}

void GameViewController::Handle_UNLOAD_VIEW_ASSETS(const Value& data) {
    StopRoutine(_showRoutine); // may still be waiting for the stage's scripts, or for the removal of the old art
    UnloadStage();
    if (data.Is<bool>() && data.As<bool>() && !Art().empty())
        _showRoutine = StartRoutine(HideStage());
    else
        Game().Events->DispatchEvent(CoreEvents::UNLOAD_VIEW_ASSETS_COMPLETE);
}

Routine GameViewController::HideStage() {
    UnloadArt();
    co_await NextFrame();
    Game().Events->DispatchEvent(CoreEvents::UNLOAD_VIEW_ASSETS_COMPLETE);
}

static constexpr Vec3 cParked{-50000, -50000, 0}, cShown{0, 0, -150};

void GenericTransitionView::Open() {
    using Self = GenericTransitionView;
    QzLogger::LogNormal("Slots", "GenericTransitionView : Initialize called for ZodaDerira2 game.");
    _events = EventsGroup(Game().Events);
    _events.RegisterEvent(CoreEvents::CHANGE_TRANSITION_STATE, HandlerOf(this, &Self::Handle_CHANGE_TRANSITION_STATE));
    _events.RegisterEvent(CoreEvents::LOAD_TRANSITION_ASSETS, HandlerOf(this, &Self::Handle_LOAD_TRANSITION_ASSETS));
    _events.RegisterEvent(CoreEvents::TRANSITION_STATE_INIT_COMPLETE,
                          HandlerOf(this, &Self::Handle_TRANSITION_STATE_INIT_COMPLETE));
    _events.RegisterEvent(CoreEvents::UNLOAD_TRANSITION_ASSETS,
                          HandlerOf(this, &Self::Handle_UNLOAD_TRANSITION_ASSETS));
}

// Stops the old transition immediately. Otherwise, its events could be mistaken for events of the next transition.
void GenericTransitionView::EndTransition() {
    StopRoutine(_showRoutine);
    StopStage();
    UnloadStage();
    UnloadArt();
}

void GenericTransitionView::Handle_LOAD_TRANSITION_ASSETS() {
    EndTransition(); // an earlier transition may still be shown
    _showRoutine = StartRoutine(ShowTransition());
}

Routine GenericTransitionView::ShowTransition() {
    const auto& stages = Game().Service<StageController>();
    const StageConfig* transition = stages.GetCurrentTransition();
    if (!transition) { // the stage still changes, but without a transition
        QzLogger::LogError("Slots", "{0} has no transition {1}.", Game().Name, stages.CurrentTransitionName());
        co_return Game().Events->DispatchEvent(CoreEvents::TRANSITION_STATE_ENTER_COMPLETE);
    }
    if (transition->MetaData) {
        StageMetaDataConfig metaData = *transition->MetaData;
        metaData.TemplateToLoadAnchor.clear(); // transitions are always centred
        co_await LoadArt(std::move(metaData), cParked);
    }
    co_await NextFrame();
    BuildStage(*transition);
    StartStates(*transition);
}

void GenericTransitionView::Handle_TRANSITION_STATE_INIT_COMPLETE() {
    for (const auto& art : Art())
        if (art) SetLocalPosition(*art, cShown);
}

void GenericTransitionView::Handle_UNLOAD_TRANSITION_ASSETS() {
    EndTransition();
    Game().Events->DispatchEvent(CoreEvents::UNLOAD_TRANSITION_ASSETS_COMPLETE);
}

} // namespace ZodaDerira2
