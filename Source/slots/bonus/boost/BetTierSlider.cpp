#include "slots/bonus/boost/BetTierSlider.h"

#include "engine/animation/Animator.h"
#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "runtime/text/Strings.h"
#include "slots/bonus/boost/BetTierController.h"
#include "slots/effects/BezierCurve.h"
#include "slots/model/PlayerProgressManager.h"
#include "slots/sound/SoundEventData.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_COMPONENT_IGNORING(BetSelectionThemeConfig, Component, (TrayIcons), "TopPanelImage", "hasProgressive",
                      "progressiveOffset", "Tier1", "Tier2", "Tier3", "anchorType", "DescriptionTexts")
QZ_COMPONENT_IGNORING(BetTierSlider, DragSlider,
                      (positionsToTrigger, _tierIndexToLock, _buttonstoTrigger, _celebrationAnimationsToTrigger,
                       _TierLockIcons, _TierLockAmounts, _animationsToTrigger, _tierAnimation, _trayBarAnim,
                       _trayBetAnim, _trayBoostAnim, DooberControlOffsetY, DooberControlOffsetx, DooberControlStay,
                       DooberEndPointOffsetMulY),
                      "sliderObject")

static constexpr float cTierTolerance = 0.15f; // in tiers; a bet is selected shortly before the handle reaches it

static void Trigger(const Handle<Animator>& animator, const char* name) {
    if (animator) animator->SetTrigger(name);
}

static void PlaySound(const SlotGame& game, const char* sound) {
    game.Events->DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.SoundName = sound});
}

void BetTierSlider::Created() {
    using Self = BetTierSlider;
    horizontalEnabled = interactionEnabled = false;
    maxStretchY = 0;
    startDragEvent.Add({this, &Self::HandleStartDrag});
    OnSliderMovingEvent.Add({this, &Self::HandleSliderMoving});
    endDragEvent.Add({this, &Self::HandleEndDrag});

    _events = EventsGroup(Game().Events);
    _events.RegisterEvent(CoreEvents::CHANGE_WAGER_COMPLETE, HandlerOf(this, &Self::Handle_ChangeWagerComplete));
    _events.RegisterEvent(CoreEvents::BETBOOSTER_ONTIERSCHANGED, HandlerOf(this, &Self::Handle_OnTiersChanged));
    _events.RegisterEvent(CoreEvents::BETBOOSTER_ONCURRENTTIERCHANGED,
                          HandlerOf(this, &Self::Handle_OnCurrentTierChanged));
    _events.RegisterEvent(CoreEvents::BETBOOSTER_ONTIERBETSCHANGED, HandlerOf(this, &Self::Handle_ChangeWagerComplete));
    _events.RegisterEvent(CoreEvents::BETBOOSTER_CELEBRATETIER, HandlerOf(this, &Self::Handle_CelebrateTier));
    _events.RegisterEvent(CoreEvents::SLIDER_LOCK, HandlerOf(this, &Self::Handle_Lock));
    Game().Events->DispatchEvent(CoreEvents::BETBOOSTER_BROADCASTTIERS); // the tiers may already have been announced
    MoveHandle(_target);
}

float BetTierSlider::ValueAt(float height) const {
    const auto next = std::ranges::lower_bound(positionsToTrigger, height);
    if (next == positionsToTrigger.begin()) return 0;
    const auto stop = static_cast<float>(next - positionsToTrigger.begin() - 1);
    return next == positionsToTrigger.end() ? stop : stop + (height - next[-1]) / (next[0] - next[-1]);
}

float BetTierSlider::HeightOf(float value) const {
    if (positionsToTrigger.empty()) return GetUIPos().y;
    const float last = static_cast<float>(positionsToTrigger.size() - 1), within = std::clamp(value, 0.0f, last);
    const auto stop = static_cast<size_t>(within);
    const float height = positionsToTrigger[stop], part = within - std::floor(within);
    return part > 0 ? std::lerp(height, positionsToTrigger[stop + 1], part) : height;
}

float BetTierSlider::ValueOf(int64_t bet) const {
    float value = 0;
    for (const TierProgress& each : Game().Service<BetTierController>().Progress())
        if (each._totalBet <= bet) value = each._progress;
    return value;
}

int64_t BetTierSlider::BetAt(float value) const {
    const auto& tiers = Game().Service<BetTierController>();
    int64_t bet = tiers.Progress().empty() ? 0 : tiers.Progress().front()._totalBet;
    for (const TierProgress& each : tiers.Progress())
        if (each._progress <= value + cTierTolerance) bet = each._totalBet;
    // If the highest tier has only one bet, the loop above selects that bet only at the tier's end. This loop selects
    // it from the tier's start.
    for (const BetTierInfo& tier : tiers.Tiers())
        if (static_cast<float>(tier._tierId) <= value + cTierTolerance) bet = std::max(bet, tier._minBet);
    return std::min(bet, Game().Service<WagerController>().GetHighestAchievedValidBet()._totalBet);
}

// Returns the resting position nearest to `value`, ignoring those in higher tiers.
float BetTierSlider::NearestRestingValue(float value) const {
    float best = 0;
    for (const float rest : _tierIndexToLock)
        if (std::floor(rest) <= value && std::abs(rest - value) < std::abs(best - value)) best = rest;
    return best;
}

void BetTierSlider::Handle_Lock(const Value& isLocked) {
    const bool isText = isLocked.Is<std::string>(); // sequences send "true" or "false"
    if (!isText && !isLocked.Is<bool>()) return;
    interactionEnabled = isText ? !EqualsIgnoringCase(isLocked.As<std::string>(), "true") : !isLocked.As<bool>();
    if (!interactionEnabled) ForceEndDrag();
}

void BetTierSlider::Handle_ChangeWagerComplete() {
    if (IsDragging()) return;
    _target = NearestRestingValue(ValueOf(Game().Service<WagerController>().GetTotalWager()));
    _isMoving = true; // even if the handle is already there, so that Update() plays the tray's animations
}

void BetTierSlider::Handle_OnCurrentTierChanged(const Value& data) {
    if (!data.Is<BetTierInfo>()) return;
    const int32_t tier = data.As<BetTierInfo>()._tierId;
    if (tier == _tier || tier < 0 || tier >= std::ssize(positionsToTrigger)) return;
    _tier = tier;
    if (!IsDragging()) MoveHandle(static_cast<float>(tier));
    static constexpr const char* cSounds[] = {"BetBoostTrayDeactivateSound", "BetBoostTray01Sound",
                                              "BetBoostTray02Sound", "BetBoostTray03Sound"};
    if (tier < std::ssize(cSounds)) PlaySound(Game(), cSounds[tier]);
}

void BetTierSlider::HandleStartDrag() {
    const float highest = ValueOf(Game().Service<WagerController>().GetHighestAchievedValidBet()._totalBet);
    least.y = HeightOf(0);
    most.y = HeightOf(highest); // bets above the player's level are out of reach
}

void BetTierSlider::HandleSliderMoving(Vec2 to, Vec2) {
    const float value = ValueAt(to.y);
    ShowValue(value);
    const int64_t bet = BetAt(value);
    if (bet > 0 && bet != Game().Service<WagerController>().GetTotalWager())
        Game().Events->DispatchEvent(CoreEvents::CHANGE_WAGER, bet);
}

void BetTierSlider::Update() {
    if (_level != Game().Service<PlayerProgressManager>().CurrentLevel()) ShowLocks();
    if (IsDragging()) return DragSlider::Update();
    if (!_isMoving) return;
    const float step = 2.25f * GetWorld().RealFrameSeconds(), distance = _target - _value;
    MoveHandle(std::abs(distance) <= step ? _target : _value + std::copysign(step, distance));
    _isMoving = _value != _target;
    if (_isMoving) return;
    Trigger(_trayBetAnim, "Trigger");
    Trigger(_trayBarAnim, "Trigger");
}

void BetTierSlider::MoveHandle(float value) {
    ShowValue(value);
    SetUIPos({GetUIPos().x, HeightOf(value)});
}

void BetTierSlider::ShowValue(float value) {
    const auto before = static_cast<int32_t>(std::exchange(_value, value)), now = static_cast<int32_t>(value);
    if (_tierAnimation) _tierAnimation->SetFloat("Blend", value);
    int32_t tier = 0;
    for (const auto& icon : _animationsToTrigger) {
        ++tier;
        if (!icon) continue;
        icon->SetBool("activate", now >= tier);
        icon->SetBool("activateIdle", now == tier);
    }
    if (now != before) Trigger(_trayBoostAnim, "Activate");
}

void BetTierSlider::Handle_OnTiersChanged() {
    ShowLocks();
    if (Game().Service<BetTierController>().HasBetBoost() && !_hasIcons &&
        !GetWorld().Routines.IsRunning(_loadingIcons))
        _loadingIcons = StartRoutine(SetTierIcons());
}

void BetTierSlider::ShowLocks() {
    _level = Game().Service<PlayerProgressManager>().CurrentLevel();
    for (const BetTierInfo& tier : Game().Service<BetTierController>().Tiers()) {
        const auto index = static_cast<size_t>(tier._tierId - 1); // tier 0 wraps around to an out-of-range index
        if (index < _TierLockIcons.size() && _TierLockIcons[index])
            _TierLockIcons[index]->SetActive(_level < tier._unlockLevel);
        if (index < _TierLockAmounts.size() && _TierLockAmounts[index])
            _TierLockAmounts[index]->_text = std::to_string(tier._unlockLevel);
    }
}

Routine BetTierSlider::SetTierIcons() {
    Ref<SceneObject> theme;
    co_await Game().GetAsset(Game().Name, "Themes/BetSelectionThemeConfig", theme);
    _hasIcons = true;
    const auto* config = theme ? theme->Get<BetSelectionThemeConfig>() : nullptr;
    if (!config) co_return;
    const auto& tiers = Game().Service<BetTierController>().Tiers();
    for (size_t i = 0; i < std::min(config->TrayIcons.size(), _buttonstoTrigger.size()); ++i) {
        _animationsToTrigger.emplace_back(); // stays null if the icon is missing, so that indexes match
        if (!config->TrayIcons[i] || !_buttonstoTrigger[i]) continue;
        const Ref<SceneObject> icon =
            Build(Game(), *config->TrayIcons[i], {.parent = _buttonstoTrigger[i].Get(), .offset = {0, 0, -2}});
        _animationsToTrigger.back() = icon->GetBelow<Animator>();
        SceneObject* const jackpot = icon->Find("BB_Icon/Icon_JP"); // shown only for unreachable tiers
        if (jackpot && i + 1 < tiers.size())
            jackpot->SetActive(tiers[i + 1]._minBet >= std::numeric_limits<int32_t>::max());
    }
    ShowValue(_value);
}

void BetTierSlider::Handle_CelebrateTier(const Value& data) {
    const bool hasTarget = data.Is<TierAndTargetStruct>();
    if (!hasTarget && !data.Is<int32_t>()) return;
    const int32_t tier = hasTarget ? data.As<TierAndTargetStruct>().tier : data.As<int32_t>();
    const Vec3 target = hasTarget ? data.As<TierAndTargetStruct>().targetPoint : Game().View->WorldPosition();
    const auto index = static_cast<size_t>(tier - 1);
    if (index >= _celebrationAnimationsToTrigger.size()) return;
    if (index < _animationsToTrigger.size()) Trigger(_animationsToTrigger[index], "celebrate");
    const auto& emblem = _celebrationAnimationsToTrigger[index];
    if (!emblem || emblem->IsActive()) return; // the emblem is already flying
    StartRoutine(FlyEmblem(emblem, target));
    PlaySound(Game(), "MegaBoostDooberSound");
}

static void ResetEmblem(const Handle<SceneObject>& emblem) {
    if (!emblem || !emblem->IsActiveSelf()) return;
    SetLocalPosition(*emblem, {});
    emblem->SetActive(false);
}

Routine BetTierSlider::FlyEmblem(Handle<SceneObject> emblem, Vec3 target) {
    emblem->SetActive(true);
    const Vec3 start = emblem->WorldPosition(),
               end = target + Vec3{0, DooberControlOffsetY * DooberEndPointOffsetMulY, 0};
    const float quarter = (start.x - end.x) * 0.25f;
    co_await BezierAnimation(*emblem, 1, end,
                             {start.x - quarter - DooberControlOffsetx, start.y - DooberControlOffsetY, start.z},
                             {end.x + quarter - DooberControlOffsetx, end.y - DooberControlOffsetY, start.z});
    co_await TimeSpan::FromSeconds(DooberControlStay);
    ResetEmblem(emblem);
}

// Resets the emblems, because hiding the tray stops their flights.
void BetTierSlider::Disabled() {
    DragSlider::Disabled();
    for (const auto& emblem : _celebrationAnimationsToTrigger) ResetEmblem(emblem);
}

} // namespace ZodaDerira2
