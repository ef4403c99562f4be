#pragma once
// Components for the scenes of a territory. They handle double taps, move objects over the ground, keep objects inside
// an area, and switch between the locked, normal and destroyed models of a place.
//
//     {"type": "DoubleClickAction", "ActionOnDoubleClick": [
//         {"target": "Dog:PanToController", "method": "PanToTarget", "arguments": [12, 4]}]}           // x and z
//     {"type": "PlayAreaClamp", "MinPlayArea": [-40, 0, -20], "MaxPlayArea": [40, 9, 20]}
//     {"type": "TerritoryModelTransitionController",
//      "StateMapEntries": [{"StateName": "Locked", "sceneObject": "Fence"}, {"StateName": "Normal", "sceneObject": "Park"}],
//      "FXTransitionEntries": [{"StateName": "Normal", "sceneObject": "Effects/Dust"}]}
//
//     territory.Init(TerritoryModelState::Locked);
//     territory.TransitionTo(TerritoryModelState::Normal);          // with the dust effect
#include "engine/scene/MethodCall.h"
#include "screens/EngineNames.h"
#include "screens/ui/input/Fingers.h"

#include <map>

namespace Brackwen::Client {

class IAssetLoader;

class DoubleClickAction final : public Component, public IFingersDoubleTapHandler {
public:
    static void Describe(DescriptionOf<DoubleClickAction>& type);
    std::vector<MethodCall> ActionOnDoubleClick;

    void OnDoubleClicked() { Invoke(ActionOnDoubleClick); }
    bool OnFingersDoubleTap(const Finger&) override {
        OnDoubleClicked();
        return true;
    }
};

// Moves its object over the ground, along x and z, and slows down near the target. The target can't be changed during
// the movement.
class PanToController final : public Component {
public:
    static void Describe(DescriptionOf<PanToController>& type);
    float PanToSpeed = 5; // units per second, for each unit of the remaining distance

    bool IsPanning() const noexcept { return _isPanning; }
    void PanToTarget(Vec3 position);
    void PanToTarget(float x, float z) { PanToTarget(Vec3{x, 0, z}); } // for templates, because they can't pass vectors
    void PanToTarget(const SceneObject& target) { PanToTarget(target.WorldPosition()); }

    void LateUpdate() override;

private:
    Vec3 _target;
    bool _isPanning = false;
};

class PlayAreaClamp final : public Component {
public:
    static void Describe(DescriptionOf<PlayAreaClamp>& type);
    Vec3 MinPlayArea, MaxPlayArea; // in world coordinates

    void ClampToPlayArea();
    void LateUpdate() override { ClampToPlayArea(); }
};

enum class TerritoryModelState : int32_t { Locked, Normal, Destroyed };
void Describe(DescriptionOf<TerritoryModelState>& type);

class TerritoryModelTransitionController final : public Component {
public:
    struct MapEntry {
        static void Describe(DescriptionOf<MapEntry>& type);
        std::string StateName;
        Handle<SceneObject> sceneObject;
    };
    struct FXEntry {
        static void Describe(DescriptionOf<FXEntry>& type);
        std::string StateName;
        Ref<SceneObject> sceneObject;
    };

    static void Describe(DescriptionOf<TerritoryModelTransitionController>& type);
    std::vector<MapEntry> StateMapEntries;    // the model of each state
    std::vector<FXEntry> FXTransitionEntries; // the effect for the transition to each state

    TerritoryModelState ModelState() const noexcept { return _modelState; }
    // Returns false and keeps the current model if there is no model for the state.
    bool SetModelState(TerritoryModelState state);
    void Init(TerritoryModelState startState) { SetModelState(startState); }
    void TransitionTo(TerritoryModelState state);
    SceneObject* CurrentModel() const; // null if there is none

    // Returns whether the effect was set. An existing effect is only replaced if `overrideFX` is true.
    bool SetTransitionFX(TerritoryModelState state, const Ref<SceneObject>& fx, bool overrideFX);
    bool SetTransitionFX(TerritoryModelState state, const std::string& fxPath, bool overrideFX);

    static TerritoryModelState GetStateFromString(const std::string& name); // Locked if the name is unknown

    void Created() override;

private:
    std::map<TerritoryModelState, Handle<SceneObject>> _models;
    std::map<TerritoryModelState, Ref<SceneObject>> _effects;
    TerritoryModelState _modelState = TerritoryModelState::Locked;
    Ref<IAssetLoader> _assetLoader;
};

} // namespace Brackwen::Client
