#include "slots/controls/bets/StepperStrategy.h"

#include "core/localization/LocalizedString.h"
#include "engine/ui/Label.h"
#include "slots/events/AnalyticsEventData.h"
#include "slots/scene/NumberTexts.h"

namespace ZodaDerira2::Strategies {

void StepperStrategy::Describe(DescriptionOf<StepperStrategy>& type) {
    using Self = StepperStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, UpButton, DownButton, TitleObject, ValueObject, TitleValue, ValidValues, MinimumValueIndex,
            MaximumValueIndex)
    QZ_EACH(QZ_STRATEGY_METHOD, Init)
    type.Property("CurrentValueIndex", &Self::GetCurrentValueIndex, &Self::SetCurrentValueIndex);
    type.Property("UpButtonEnabled", &Self::IsUpButtonEnabled, &Self::SetUpButtonEnabled);
    type.Property("DownButtonEnabled", &Self::IsDownButtonEnabled, &Self::SetDownButtonEnabled);
    type.Property("UpButtonLocked", &Self::IsUpButtonLocked, &Self::SetUpButtonLocked);
    type.Property("DownButtonLocked", &Self::IsDownButtonLocked, &Self::SetDownButtonLocked);
    type.Mark(IgnoredKeys{{"TooltipOffset"}});
}
QZ_STRATEGY(BetPerLineStepperStrategy, StepperStrategy, (), ())
QZ_STRATEGY(BetMaxButtonStrategy, AViewStrategy, (BetMaxButton), (Init), "BetMaxOnStartColor", "BetMaxOnEndColor",
            "BetMaxOffStartColor", "BetMaxOffEndColor")

static void SetText(const Handle<SceneObject>& object, const std::string& text) {
    if (auto* label = object ? object->Get<Label>() : nullptr) label->_text = text;
}

void StepperStrategy::Init() {
    for (const auto& button : {UpButton, DownButton}) StartRoutine(button->Init());
    const Handle<StepperStrategy> self = this; // the buttons may outlive this strategy
    UpButton->OnPressed = [self] {
        if (self) self->UpButtonPressed();
    };
    DownButton->OnPressed = [self] {
        if (self) self->DownButtonPressed();
    };
    SetText(TitleObject, Translated(TitleValue));
    if (!ValidValues.empty()) SetCurrentValueIndex(MinimumValueIndex);
}

void StepperStrategy::SetCurrentValueIndex(int32_t index) {
    const auto warn = [](const char* what) {
        QzLogger::LogWarning("Slots", "StepperStrategy.SetCurrentValueIndex: {0}", what);
    };
    _index = index;
    if (ValidValues.empty()) return warn("ValidValues is null.");
    const auto last = static_cast<int32_t>(ValidValues.size()) - 1;
    if (_index < MinimumValueIndex) {
        warn("currentValueIndex less than MinimumValueIndex. Using MinimumValueIndex.");
        _index = MinimumValueIndex;
    }
    if (_index > MaximumValueIndex) {
        warn("currentValueIndex greater than MaximumValueIndex. Using MaximumValueIndex.");
        _index = MaximumValueIndex;
    }
    if (_index > last) warn("currentValueIndex out of range. Using maximum value available.");
    _index = std::clamp(_index, 0, last); // MinimumValueIndex and MaximumValueIndex may be negative
    SetText(ValueObject, FormatNumberToCharacters(ValidValues[static_cast<size_t>(_index)], 4));
    if (DownButton) DownButton->SetEnable(MinimumValueIndex < _index);
    if (UpButton) UpButton->SetEnable(_index < MaximumValueIndex);
}

void BetPerLineStepperStrategy::Init() {
    ValidValues.clear();
    for (const MetaInfoUnlock& bet : Game().Service<WagerController>().GetLineBetUnlocks())
        ValidValues.push_back(bet.value);
    MinimumValueIndex = 0;
    MaximumValueIndex = std::max(0, static_cast<int32_t>(ValidValues.size()) - 1);
    StepperStrategy::Init();
    On(CoreEvents::PLAYER_LEVEL_UP, &BetPerLineStepperStrategy::UpdateUpButtonLock);
    On(CoreEvents::CHANGE_WAGER_COMPLETE, &BetPerLineStepperStrategy::Handle_CHANGE_WAGER_COMPLETE);
    DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetRefresh);
}

void BetPerLineStepperStrategy::SetCurrentValueIndex(int32_t index) {
    StepperStrategy::SetCurrentValueIndex(index);
    UpdateUpButtonLock();
}

void BetPerLineStepperStrategy::UpdateUpButtonLock() {
    if (!UpButton) return;
    UpButton->SetLocked(GetCurrentValueIndex() >=
                        Game().Service<WagerController>().GetHighestAchievedValidBet()._index);
}

void BetPerLineStepperStrategy::UpButtonPressed() {
    DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetIncrease);
    DispatchEvent(CoreEvents::ANALYTICS_LOG_EVENT, AnalyticsEventData{AnalyticsEventHandler::LogBetIncrease});
    if (UpButton->IsLocked())
        DispatchEvent(CoreEvents::ANALYTICS_LOG_EVENT, AnalyticsEventData{AnalyticsEventHandler::LogBetMax});
}

void BetPerLineStepperStrategy::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    if (!data.Is<BetResponse>() || data.As<BetResponse>()._betIndex < 0) return;
    SetCurrentValueIndex(data.As<BetResponse>()._betIndex);
    if (DownButton) DownButton->SetLocked(GetCurrentValueIndex() <= MinimumValueIndex);
}

Routine BetMaxButtonStrategy::Init() {
    co_await BetMaxButton->Init();
    BetMaxButton->OnPressed = [self = Handle<BetMaxButtonStrategy>(this)] {
        if (self) self->OnPressed();
    };
    On(CoreEvents::CHANGE_WAGER_COMPLETE, &BetMaxButtonStrategy::Handle_CHANGE_WAGER_COMPLETE);
    co_await NextFrame();
}

void BetMaxButtonStrategy::OnPressed() {
    _wantsToSpin = true;
    DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetMax);
    DispatchEvent(CoreEvents::ANALYTICS_LOG_EVENT, AnalyticsEventData{AnalyticsEventHandler::LogBetMax});
}

void BetMaxButtonStrategy::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    if (!data.Is<BetResponse>() || data.As<BetResponse>()._betIndex < 0) return;
    const bool isHighest = data.As<BetResponse>()._currentMaxBet;
    const SceneObject* const element = BetMaxButton ? BetMaxButton->Element() : nullptr; // may have been destroyed
    for (const auto& [name, isShown] : {std::pair("onText", isHighest), std::pair("offText", !isHighest)})
        if (SceneObject* text = element ? element->Find(name) : nullptr) text->SetActive(isShown);
    if (std::exchange(_wantsToSpin, false)) DispatchEvent(CoreEvents::DO_SPIN, 0);
}

} // namespace ZodaDerira2::Strategies
