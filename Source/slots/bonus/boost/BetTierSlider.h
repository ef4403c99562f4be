#pragma once
// A handle that the player pulls up to boost the bet. It rests at the stop of the bet's tier, and that tier's icon
// lights up beside it. Pulling the handle changes the bet, and changing the bet elsewhere moves the handle.
//
//     {"type": "BetTierSlider", "uiTransform": "Handle", "positionsToTrigger": [-150, -50, 50, 150],
//      "_tierIndexToLock": [0, 1, 2, 3], "_buttonstoTrigger": ["Icon1", "Icon2", "Icon3"], "_TierLockIcons": […], …}
//
// `positionsToTrigger` has the handle's height for each tier, beginning with tier 0. `_tierIndexToLock` has the values
// at which the handle may rest: 1.5 is half way between the tiers 1 and 2. The other lists begin with tier 1. The icons
// come from the machine's own bundle (BetSelectionThemeConfig). Their animators have the flags "activate" and
// "activateIdle" and the trigger "celebrate".
//
// The handle can't be pulled until the bet control sends SLIDER_LOCK with false. BETBOOSTER_CELEBRATETIER, with a tier
// or a TierAndTargetStruct, makes that tier's emblem fly to the reels.
#include "slots/game/SlotGame.h"
#include "slots/screens/DragSlider.h"

namespace Qz::Engine {
class Animator;
class Label;
} // namespace Qz::Engine

namespace ZodaDerira2 {

// A component with a machine's icons for the slider, on the template "Themes/BetSelectionThemeConfig" of its bundle.
class BetSelectionThemeConfig final : public Component {
public:
    static void Describe(DescriptionOf<BetSelectionThemeConfig>& type);
    std::vector<Ref<SceneObject>> TrayIcons; // one for each tier with a boost; some may be null
};

class BetTierSlider final : public DragSlider {
public:
    static void Describe(DescriptionOf<BetTierSlider>& type);
    void Created() override;
    void Update() override;
    void Disabled() override;

private:
    void Handle_Lock(const Value& isLocked);
    void Handle_ChangeWagerComplete();
    void Handle_OnTiersChanged();
    void Handle_OnCurrentTierChanged(const Value& data);
    void Handle_CelebrateTier(const Value& data);
    void OnTaken();
    void OnPulled(Vec2 to, Vec2 from);
    void OnLetGo(Vec2) { Handle_ChangeWagerComplete(); }

    // Values are positions among the tiers, like TierProgress::_progress.
    float ValueAt(float height) const;
    float HeightOf(float value) const;
    float ValueOf(int64_t bet) const;
    int64_t BetAt(float value) const; // 0 if there are no tiers
    float RestNear(float value) const;

    void Show(float value);
    void MoveHandle(float value);
    void ShowLocks();
    Routine SetTierIcons();
    Routine Fly(Handle<SceneObject> emblem, Vec3 target);
    SlotGame& Game() const { return SlotGame::Of(*this); }

    std::vector<float> positionsToTrigger, _tierIndexToLock;
    std::vector<Handle<SceneObject>> _buttonstoTrigger, _celebrationAnimationsToTrigger, _TierLockIcons;
    std::vector<Handle<Label>> _TierLockAmounts;
    std::vector<Handle<Animator>> _animationsToTrigger; // the icons' animators
    Handle<Animator> _tierAnimation, _trayBarAnim, _trayBetAnim, _trayBoostAnim;
    float DooberControlOffsetY = 250, DooberControlOffsetx = 300, DooberControlStay = 1.5f,
          DooberEndPointOffsetMulY = 0.75f; // for an emblem's flight

    EventsGroup _events;
    bool _hasIcons = false, _isMoving = false;
    RoutineId _loadingIcons;
    int32_t _tier = 0, _level = 0; // the bet's tier and the player's level, as they were shown last
    float _value = 0, _target = 0;
};

} // namespace ZodaDerira2
