#include "slots/bonus/jackpots/NTierProgressiveContainer.h"

#include "engine/templates/IgnoredKeys.h"
#include "slots/bonus/jackpots/NTierProgressiveController.h"
#include "slots/scene/NumberTexts.h"
#include "slots/scene/SceneObjects.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2 {

using namespace ModelStrategies;

QZ_RECORD(ProgressiveTextObject, ProgressiveId, TextObject)
QZ_COMPONENT_IGNORING(NTierProgressiveContainer, Component,
                      (ProgressiveTextObjects, WinContainer, WinAcceptButton, WinTiers, WinAmountByTierObject,
                       WinAmount, postCelebrationDelay),
                      "CareAboutBeingOffscreen")
QZ_COMPONENT_IGNORING(ProgressiveTierEffectsContainer, Component,
                      (BetAnimationNames, usingAnimationSendsEvent, animator), "betLevelProgressiveMap")

template<class T> static const T* At(const std::vector<T>& list, int32_t index) {
    return index >= 0 && index < std::ssize(list) ? &list[static_cast<size_t>(index)] : nullptr;
}

void NTierProgressiveContainer::Enabled() {
    if (!_isBuilt) StartRoutine(BuildProgressives());
    if (_isWinComing && _claim) ShowWinContainer();
}

void NTierProgressiveContainer::Disabled() {
    if (WinContainer && _won && !_claim) WinContainer->SetActive(false);
}

Routine NTierProgressiveContainer::BuildProgressives() {
    SlotGame& game = SlotGame::Of(*this);
    auto& jackpots = game.Service<NTierProgressiveController>();
    co_await jackpots.BuildProgressivePools();
    _isBuilt = true;
    if (const auto& display = jackpots.GetProgressivesDisplay())
        for (const AudioClipFile& sound : display->AudioClipFiles) _winSounds.push_back(sound.AudioFile);
    if (jackpots.GetProgressivePools().empty()) co_return;
    for (const auto& pool : jackpots.GetProgressivePools()) AddCounters(pool);
    using Self = NTierProgressiveContainer;
    _events = EventsGroup(game.Events);
    _events.RegisterEvent("InvokeJackpotWin", HandlerOf(this, &Self::Handle_InvokeJackpotWin));
    _events.RegisterEvent("CollectJackpotWin", HandlerOf(this, &Self::Handle_CollectJackpotWin));
    _events.RegisterEvent("ProgressiveBetTierChanged", HandlerOf(this, &Self::Handle_ProgressiveBetTierChanged));
}

void NTierProgressiveContainer::AddCounters(const Ref<IProgressivePool>& pool) {
    const std::string id = pool->ProgressivePoolId();
    const auto texts = std::ranges::find(ProgressiveTextObjects, id, &ProgressiveTextObject::ProgressiveId);
    if (texts == ProgressiveTextObjects.end())
        return QzLogger::LogError("Progressives", "ProgressiveText.ProgressiveId is null in progressivePoolId:{0}", id);
    for (const auto& text : texts->TextObject) {
        if (!text) {
            QzLogger::LogError("Progressives", "ProgressiveText game object is missing!");
            continue;
        }
        auto& counter = text->Owner().Add<ProgressivePoolCounterView>();
        counter.SetPool(pool);
        _counters.emplace_back(id, &counter);
    }
}

void NTierProgressiveContainer::Handle_ProgressiveBetTierChanged(const Value& data) {
    if (!data.Is<ProgressivePoolBetTierEventData>()) return;
    const auto& changed = data.As<ProgressivePoolBetTierEventData>();
    for (const auto& [pool, counter] : _counters)
        if (counter && pool == changed.ProgressivePoolId) counter->BetTier = changed.BetTier;
}

// Shows the win of each reply only once. The claim pays the win even if the panel is destroyed before the player
// collects the win.
Routine NTierProgressiveContainer::ShowWin() {
    SlotGame& game = SlotGame::Of(*this);
    const auto won = game.Models.Get<NTierProgressiveWinModelStrategy>();
    auto& lastWin = game.Service<NTierProgressiveController>().LastShownWin;
    if (!won || won->PossibleJackpotStrike.empty() || won == lastWin) co_return;
    _won = lastWin = won;
    _claim = New<ShownClaim>(game, game.Service<CurrencyClaimer>().AddCurrencyClaim(won->WinAmount));
    _isWinComing = true;
    co_await TimeSpan::FromSeconds(0.5);
    Dispatch("Tier" + std::to_string(_won->Level) + "Win");
    Dispatch("SubsymbolWin");
    co_await TimeSpan::FromSeconds(2);
    if (_won == won && _claim) ShowWinContainer();
}

void NTierProgressiveContainer::ShowWinContainer() {
    _isWinComing = false;
    const int32_t index = _won->Level - 1;
    for (const auto& object : {WinAcceptButton, WinContainer})
        if (object) object->SetActive(true);
    for (const auto& tier : WinTiers)
        if (tier) tier->SetActive(false);
    if (const auto* tier = At(WinTiers, index); tier && *tier) {
        (*tier)->SetActive(true);
        if (const std::string* sound = At(_winSounds, index))
            SlotGame::Of(*this).Events->DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.SoundName = *sound});
    }
    const auto* byTier = At(WinAmountByTierObject, index);
    if (const Handle<Label> text = byTier ? *byTier : WinAmount) text->_text = FormatNumber(_won->WinAmount);
}

void NTierProgressiveContainer::Handle_CollectJackpotWin() {
    if (!_claim) return;
    SlotGame::Of(*this).Events->DispatchEvent(CoreEvents::PROGRESSIVE_COLLECT_PRESSED);
    std::exchange(_claim, {})->Claim();
    Dispatch("Tier" + std::to_string(_won->Level) + "WinOff");
    Dispatch("ProgressiveWinContainerOutro");
    if (WinAcceptButton) WinAcceptButton->SetActive(false);
    StartRoutine(HideWinLater());
}

Routine NTierProgressiveContainer::HideWinLater() {
    co_await TimeSpan::FromSeconds(postCelebrationDelay);
    // If there is a claim, the container already shows the next win.
    if (WinContainer && !_claim) WinContainer->SetActive(false);
}

void ProgressiveTierEffectsContainer::Created() {
    _events = EventsGroup(SlotGame::Of(*this).Events);
    _events.RegisterEvent(CoreEvents::CHANGE_WAGER_COMPLETE,
                          HandlerOf(this, &ProgressiveTierEffectsContainer::Handle_CHANGE_WAGER_COMPLETE));
}

void ProgressiveTierEffectsContainer::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    SlotGame& game = SlotGame::Of(*this);
    const int32_t bet = data.Is<BetResponse>() ? data.As<BetResponse>()._betIndex : 0;
    if (usingAnimationSendsEvent) {
        if (const std::string* event = At(BetAnimationNames, bet)) game.Events->DispatchEvent(*event);
        return;
    }
    const auto model = game.Models.Get<NTierProgressiveModelStrategy>();
    if (!model || !model->TierThresholds)
        return QzLogger::LogWarning("Progressives", "NTierProgressiveContainerController.Handle_CHANGE_WAGER_COMPLETE: "
                                                    "progressiveModel.TierThresholds is null!");
    const int32_t* tier = At(*model->TierThresholds, bet);
    const std::string* state = tier ? At(BetAnimationNames, *tier - 1) : nullptr;
    if (state) PlayAnimation(animator ? animator.Get() : Owner().Get<Animator>(), *state);
}

} // namespace ZodaDerira2
