#pragma once
// A vertical slider with which the player boosts the bet. The handle rests at the tier of the current bet, and that
// tier's icon lights up. Dragging the handle changes the bet, and changing the bet elsewhere moves the handle.
//
//     {"type": "BetTierSlider", "uiTransform": "Handle", "positionsToTrigger": [-150, -50, 50, 150],
//      "_tierIndexToLock": [0, 1, 2, 3], "_buttonstoTrigger": ["Icon1", "Icon2", "Icon3"], "_TierLockIcons": […], …}
//
// `positionsToTrigger` contains the handle's height for each tier, starting with tier 0. `_tierIndexToLock` contains
// the values at which the handle may rest: 1.5 is halfway between tiers 1 and 2. The other lists start with tier 1. The
// icons are loaded from the machine's own bundle (see BetSelectionThemeConfig). Their animators have the boolean
// parameters "activate" and "activateIdle", and the trigger "celebrate".
//
// The handle can't be dragged until the bet control sends SLIDER_LOCK with false. BETBOOSTER_CELEBRATETIER makes a
// tier's emblem fly to the reels. Its data is a tier or a TierAndTargetStruct.
#include "slots/game/SlotGame.h"
#include "slots/screens/DragSlider.h"

namespace Qz::Engine {
class Animator;
class Label;
} // namespace Qz::Engine

namespace ZodaDerira2 {

// Contains a machine's icons for the slider. It is on the template "Themes/BetSelectionThemeConfig" in the machine's
// bundle.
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
    void HandleStartDrag();
    void HandleSliderMoving(Vec2 to, Vec2 from);
    void HandleEndDrag(Vec2) { Handle_ChangeWagerComplete(); }

    // A `value` is a position among the tiers, like TierProgress::_progress.
    float ValueAt(float height) const;
    float HeightOf(float value) const;
    float ValueOf(int64_t bet) const;
    int64_t BetAt(float value) const; // 0 if there are no tiers
    float NearestRestingValue(float value) const;

    void ShowValue(float value);
    void MoveHandle(float value);
    void ShowLocks();
    Routine SetTierIcons();
    Routine FlyEmblem(Handle<SceneObject> emblem, Vec3 target);
    SlotGame& Game() const { return SlotGame::Of(*this); }

    std::vector<float> positionsToTrigger, _tierIndexToLock;
    std::vector<Handle<SceneObject>> _buttonstoTrigger, _celebrationAnimationsToTrigger, _TierLockIcons;
    std::vector<Handle<Label>> _TierLockAmounts;
    std::vector<Handle<Animator>> _animationsToTrigger; // the icons' animators
    Handle<Animator> _tierAnimation, _trayBarAnim, _trayBetAnim, _trayBoostAnim;
    float DooberControlOffsetY = 250, DooberControlOffsetx = 300, DooberControlStay = 1.5f,
          DooberEndPointOffsetMulY = 0.75f; // parameters of an emblem's flight

    EventsGroup _events;
    bool _hasIcons = false, _isMoving = false;
    RoutineId _loadingIcons;
    int32_t _tier = 0, _level = 0; // the displayed bet tier and player level
    float _value = 0, _target = 0;
};

} // namespace ZodaDerira2
