#include "slots/stages/StageView.h"

#include "slots/scene/SceneObjects.h"
#include "slots/stages/StageController.h"

namespace ZodaDerira2 {

// Loads the templates one after another, and skips those that can't be loaded.
Routine StageView::LoadArt(StageMetaDataConfig metaData, Vec3 position) {
    const AnchorLocation anchor = ParseAnchor(metaData.TemplateToLoadAnchor);
    for (const auto& [bundle, templates] : metaData.GetTemplatesToLoad())
        for (const std::string& path : templates) {
            Ref<SceneObject> art;
            co_await BuildSceneObject(Game(), bundle, path, art,
                                      {.parent = &Owner(), .anchor = anchor, .offset = position});
            if (art) _art.emplace_back(art.Get());
        }
}

void StageView::BuildStage(const StageConfig& stage) {
    const Ref<SceneObject> node = New<SceneObject>();
    node->Name = "StrategyNode";
    node->Place.anchorMin = {0, 0};
    node->Place.anchorMax = {1, 1};
    node->Place.size = {};
    node->SetParent(&Owner());
    _node = node.Get();
    _machine = &node->Add<StateMachine>();
    _strategies = Game().Service<StrategyController>().Process(stage, *node);
    _sequences = ParseSequences(stage, _strategies);
    for (const auto& [name, state] : stage.States) _machine->AddState(name, state, _sequences);
}

const Sequences* StageView::SequencesOf(const std::string& name) {
    const auto& stages = Game().Configuration.Stages;
    const StageConfig* own = Game().Service<StageController>().GetCurrentStage();
    const StageConfig* stage = stages.Find(name);
    if (!own || !stage) return nullptr;
    if (stage == own) return &_sequences;
    if (std::ranges::find(own->InheritStages, name) == own->InheritStages.end()) return nullptr;
    if (!_inheritedSequences.Contains(name)) _inheritedSequences.Add(name, ParseSequences(*stage, _strategies));
    return _inheritedSequences.Find(name);
}

void StageView::AddStrategy(const std::string& name, AViewStrategy& strategy) {
    const auto object = New<SceneObject>();
    object->Name = name;
    object->Add(RefTo(&strategy));
    object->SetParent(_node.Get());
    _strategies[name] = &strategy;
    Game().Service<StrategyController>().Add(name, strategy);
}

void StageView::RemoveStrategy(const std::string& name) {
    if (const auto strategy = _strategies.At(name)) GetWorld().Destroy(strategy->Owner());
    _strategies.Remove(name);
}

void StageView::AddState(const std::string& name, std::unique_ptr<IState> state) const {
    if (_machine) _machine->AddState(name, std::move(state));
}

void StageView::StartStates(const StageConfig& stage) {
    const bool hasEntry = stage.MetaData && !stage.MetaData->EntryState.empty();
    if (_machine) _machine->StartProcessing(hasEntry ? stage.MetaData->EntryState : "InitState");
}

void StageView::ChangeStateOnEvent(CoreEvents event, const Value& data) {
    if (!data.Is<std::string>())
        QzLogger::LogError("Slots", "Event {0} Requires eventData in the form of a string", NameOf(event));
    else if (_machine)
        _machine->ChangeStateOnEvent(data.As<std::string>());
}

void StageView::StopStage() {
    if (_node) _node->SetActive(false);
}

void StageView::UnloadStage() {
    if (_node) GetWorld().Destroy(*_node);
    _node = {};
    _machine = {};
    _strategies.Clear();
    _sequences.Clear();
    _inheritedSequences.Clear();
}

void StageView::UnloadArt() {
    for (const auto& art : std::exchange(_art, {}))
        if (art) GetWorld().Destroy(*art);
}

} // namespace ZodaDerira2
