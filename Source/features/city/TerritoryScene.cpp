#include "features/city/TerritoryScene.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/binding/models/IAssetLoader.h"

#include <cmath>

namespace Brackwen::Client {

using MapEntry = TerritoryModelTransitionController::MapEntry;
using FXEntry = TerritoryModelTransitionController::FXEntry;

QZ_ENUMERATION(TerritoryModelState, Locked, Normal, Destroyed)
QZ_RECORD(MapEntry, StateName, sceneObject)
QZ_RECORD(FXEntry, StateName, sceneObject)
QZ_COMPONENT(PlayAreaClamp, Component, MinPlayArea, MaxPlayArea)

void DoubleClickAction::Describe(DescriptionOf<DoubleClickAction>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("ActionOnDoubleClick", &DoubleClickAction::ActionOnDoubleClick);
    type.Method("OnDoubleClicked", &DoubleClickAction::OnDoubleClicked);
}

void PanToController::Describe(DescriptionOf<PanToController>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("PanToSpeed", &PanToController::PanToSpeed);
    type.Method<void (PanToController::*)(float, float)>("PanToTarget", &PanToController::PanToTarget, {"x", "z"});
}

void TerritoryModelTransitionController::Describe(DescriptionOf<TerritoryModelTransitionController>& type) {
    using Self = TerritoryModelTransitionController;
    type.Base<Component>();
    type.Constructor<>();
    type.Field("StateMapEntries", &Self::StateMapEntries);
    type.Field("FXTransitionEntries", &Self::FXTransitionEntries);
    type.Method("Init", &Self::Init, {"startState"});
    type.Method("TransitionTo", &Self::TransitionTo, {"state"});
    type.InjectsIfThere(&Self::_assetLoader);
}

void PanToController::PanToTarget(Vec3 position) {
    if (std::exchange(_isPanning, true)) return;
    _target = {position.x, Owner().WorldPosition().y, position.z};
}

void PanToController::LateUpdate() {
    if (!_isPanning) return;
    constexpr float cTolerance = 0.01f;
    const Vec3 now = Owner().WorldPosition(), remaining = _target - now;
    _isPanning = std::abs(remaining.x) > cTolerance || std::abs(remaining.z) > cTolerance;
    if (_isPanning) Owner().SetWorldPosition(now + remaining * std::min(1.0f, PanToSpeed * GetWorld().FrameSeconds()));
}

void PlayAreaClamp::ClampToPlayArea() {
    const Vec3 now = Owner().WorldPosition();
    const Vec3 clamped{std::clamp(now.x, MinPlayArea.x, MaxPlayArea.x), std::clamp(now.y, MinPlayArea.y, MaxPlayArea.y),
                       std::clamp(now.z, MinPlayArea.z, MaxPlayArea.z)};
    if (clamped != now) Owner().SetWorldPosition(clamped);
}

TerritoryModelState TerritoryModelTransitionController::GetStateFromString(const std::string& name) {
    for (const Enumerator& each : TypeOf<TerritoryModelState>().Enumerators())
        if (each.name == name || std::to_string(each.value) == name)
            return static_cast<TerritoryModelState>(each.value);
    return TerritoryModelState::Locked;
}

void TerritoryModelTransitionController::Created() {
    for (const MapEntry& entry : StateMapEntries) _models[GetStateFromString(entry.StateName)] = entry.sceneObject;
    for (const FXEntry& entry : FXTransitionEntries)
        _effects.try_emplace(GetStateFromString(entry.StateName), entry.sceneObject);
}

SceneObject* TerritoryModelTransitionController::CurrentModel() const {
    const auto model = _models.find(_modelState);
    return model == _models.end() ? nullptr : model->second.Get();
}

bool TerritoryModelTransitionController::SetModelState(TerritoryModelState state) {
    _modelState = state;
    if (!_models.contains(state)) return false;
    for (const auto& [each, model] : _models)
        if (model) model->SetActive(each == state);
    return true;
}

void TerritoryModelTransitionController::TransitionTo(TerritoryModelState state) {
    if (state == _modelState || !_models.contains(state)) return;
    SetModelState(state);
    const auto effect = _effects.find(state);
    SceneObject* model = CurrentModel();
    if (!model || effect == _effects.end() || !effect->second) return;
    effect->second->Instantiate(model)->SetWorldPosition(model->WorldPosition());
}

bool TerritoryModelTransitionController::SetTransitionFX(TerritoryModelState state, const Ref<SceneObject>& fx,
                                                         bool overrideFX) {
    if (_effects.contains(state) && !overrideFX) return false;
    _effects[state] = fx;
    return true;
}

bool TerritoryModelTransitionController::SetTransitionFX(TerritoryModelState state, const std::string& fxPath,
                                                         bool overrideFX) {
    if ((_effects.contains(state) && !overrideFX) || !_assetLoader) return false;
    return SetTransitionFX(state, _assetLoader->Load<SceneObject>(fxPath), overrideFX);
}

} // namespace Brackwen::Client
