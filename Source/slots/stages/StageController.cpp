#include "slots/stages/StageController.h"

namespace ZodaDerira2 {

StageController::StageController(SlotGame& game) : _game(game), _events(game.Events) {
    using Self = StageController;
    _events.RegisterEvent(CoreEvents::ON_DESTROY, HandlerOf(this, &Self::Handle_ON_DESTROY));
    _events.RegisterEvent(CoreEvents::CHANGE_STAGE, HandlerOf(this, &Self::Handle_CHANGE_STAGE));
    _events.RegisterEvent(CoreEvents::MODEL_READY, HandlerOf(this, &Self::Handle_MODEL_READY));
    _events.RegisterEvent(CoreEvents::TRANSITION_STATE_ENTER_COMPLETE,
                          HandlerOf(this, &Self::Handle_TRANSITION_STATE_ENTER_COMPLETE));
    _events.RegisterEvent(CoreEvents::TRANSITION_STATE_LEAVE_COMPLETE,
                          HandlerOf(this, &Self::Handle_TRANSITION_STATE_LEAVE_COMPLETE));
    _events.RegisterEvent(CoreEvents::UNLOAD_VIEW_ASSETS_COMPLETE,
                          HandlerOf(this, &Self::Handle_UNLOAD_VIEW_ASSETS_COMPLETE));
    _events.RegisterEvent(CoreEvents::LOAD_VIEW_ASSETS_READY, HandlerOf(this, &Self::Handle_LOAD_VIEW_ASSETS_READY));
    _events.RegisterEvent(CoreEvents::VIEW_READY, HandlerOf(this, &Self::Handle_VIEW_READY));
}

void StageController::Handle_MODEL_READY() {
    QzLogger::LogNormal("Slots", "GAME CONTROLLER : MODEL READY");
    _isModelReady = true;
    BeginWhenReady();
}
void StageController::Handle_VIEW_READY() {
    _isViewReady = true;
    BeginWhenReady();
}
void StageController::BeginWhenReady() {
    if (_isModelReady && _isViewReady) ChangeStage("Entry", "", false);
}

const StageMetaDataConfig* StageController::CurrentMetaData() const {
    const StageConfig* stage = GetCurrentStage();
    return stage && stage->MetaData ? &*stage->MetaData : nullptr;
}

// `data` contains the new stage, the transition, and whether to remove the old stage's art (true by default).
void StageController::Handle_CHANGE_STAGE(const Value& data) {
    if (!data.Is<Words>()) return;
    const Words& words = data.As<Words>();
    const std::string stage = Word(words, 0), transition = Word(words, 1);
    if (!stage.empty()) ChangeStage(stage, transition == "NoTransition" ? "" : transition, Word(words, 2, true));
}

// Whether two stages have the same main template. If so, the art is kept when the stage changes.
static bool HaveSameArt(const StageConfig* a, const StageConfig* b) {
    return a && b && a->MetaData && b->MetaData && a->MetaData->BundleToLoad == b->MetaData->BundleToLoad &&
           a->MetaData->TemplateToLoad == b->MetaData->TemplateToLoad;
}

void StageController::ChangeStage(const std::string& stage, const std::string& transition, bool shouldUnloadAssets) {
    const bool isUnderWay = std::exchange(_isWaitingToUnload, true);
    if (!isUnderWay) _previousStage = _currentStage; // otherwise, the previous stage is still shown
    _currentStage = stage;
    _doesArtChange = !_isArtComplete || (shouldUnloadAssets && !HaveSameArt(GetPreviousStage(), GetCurrentStage()));
    _transition = transition;
    if (!transition.empty()) return _game.Events->DispatchEvent(CoreEvents::LOAD_TRANSITION_ASSETS);
    // Ends the transition that was in progress, because it might miss LOAD_VIEW_ASSETS_READY and wait forever.
    if (isUnderWay) _game.Events->DispatchEvent(CoreEvents::UNLOAD_TRANSITION_ASSETS);
    Handle_TRANSITION_STATE_ENTER_COMPLETE();
}

void StageController::Handle_TRANSITION_STATE_ENTER_COMPLETE() {
    if (!std::exchange(_isWaitingToUnload, false)) return;
    _isArtComplete = _isArtComplete && !_doesArtChange;
    _game.Events->DispatchEvent(CoreEvents::UNLOAD_VIEW_ASSETS, _doesArtChange);
}
void StageController::Handle_UNLOAD_VIEW_ASSETS_COMPLETE() {
    _game.Events->DispatchEvent(CoreEvents::LOAD_VIEW_ASSETS, _doesArtChange);
}
void StageController::Handle_TRANSITION_STATE_LEAVE_COMPLETE() {
    _game.Events->DispatchEvent(CoreEvents::UNLOAD_TRANSITION_ASSETS);
}

} // namespace ZodaDerira2
