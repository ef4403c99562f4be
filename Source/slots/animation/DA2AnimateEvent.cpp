#include "slots/animation/DA2AnimateEvent.h"

#include "slots/reels/SlotReelStrategy.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(writableModelLogic, GREATER, LESS, BETWEEN, EQUAL)
QZ_ENUMERATION(writableModelOperations, ADD, SET, CLEAR)
QZ_ENUMERATION(WinLevels, ALL, SMALL, MEDIUM, HUGE, EPIC)
QZ_ENUMERATION(ReelOptions, SINGLE, CURRENT, ALL)

// Describes the fields of `action` as if they were fields of T.
template<class T> static void DescribeAction(DescriptionOf<T>& type, ArtAction T::*action) {
    for (const Field& field : TypeOf<ArtAction>().Fields())
        type.Field(field.name, *field.storage, Qz::Detail::OffsetOf(&action) + field.offset);
    type.Mark(IgnoredKeys{{"foldout"}});
}

void DA2AnimateEvent::SceneObjectInstance::Describe(DescriptionOf<SceneObjectInstance>& type) {
    type.Field("go", &SceneObjectInstance::go);
    DescribeAction(type, &SceneObjectInstance::action);
}

void DA2AnimateEvent::Describe(DescriptionOf<DA2AnimateEvent>& type) {
    using Self = DA2AnimateEvent;
    type.Base<ArtComponent>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, currentEvent, customEventName, RequireActive, buttonEvent, winEventLevel, OptionReels,
            currentReel, SceneObjects, StaggerDelay)
    QZ_EACH(QZ_RECORD_FIELD, usingDevUtils, WritableModelConditon, WritableModelSave, writableModelConditionType,
            writableModelConditionInt, writableModelConditionInt2, writableModelSaveType, writableModelSaveInt,
            soundEffect, soundDelay, EventName)
    type.Method("Init", &Self::InitOnce);
    type.Method("HandleEvent", &Self::HandleEvent, {"data"}).Defaults({nullptr});
    QZ_EACH(QZ_COMPONENT_METHOD, clearInit, DestroyFromExternal)
    type.Mark(IgnoredKeys{{"foldout", "InitOnAwake", "playOnce", "wagerOptions", "AllBetIndices", "validBetIndices"}});
}

void DA2AnimateEvent::Init() {
    using Self = DA2AnimateEvent;
    if (currentEvent == ArtEvent::BUTTON_PRESSED) {
        if (!buttonEvent) return;
        buttonEvent->ButtonPressedEvent.Remove(_onPressed); // may have been added by an earlier Init
        return buttonEvent->ButtonPressedEvent.Add(_onPressed);
    }
    _events = EventsGroup(SlotGame::Of(*this).Events);
    const bool isCustom = currentEvent == ArtEvent::CUSTOM || currentEvent == ArtEvent::REEL_CUSTOM ||
                          currentEvent == ArtEvent::SYMBOL_CUSTOM;
    const ZodaDerira2::EventName event = isCustom ? ZodaDerira2::EventName(customEventName) : currentEvent;
    const auto isBetween = [this](ArtEvent first, ArtEvent last) {
        return currentEvent >= first && currentEvent <= last;
    };
    if (isBetween(ArtEvent::REEL_STARTED, ArtEvent::REEL_CUSTOM))
        _events.RegisterEvent(event, HandlerOf(this, &Self::HandleReelEvent));
    else if (isBetween(ArtEvent::PRE_SYMBOL_LANDED, ArtEvent::SYMBOL_FREESPIN_TRIGGER))
        _events.RegisterEvent(event, HandlerOf(this, &Self::HandleSymbolEvent));
    else if (isBetween(ArtEvent::START_WIN_CELEBRATION, ArtEvent::CLEANUP_WIN_CELEBRATION))
        _events.RegisterEvent(event, HandlerOf(this, &Self::HandleWinCelebrationEvent));
    else
        _events.RegisterEvent(event, HandlerOf(this, &Self::HandleEvent));
}

void DA2AnimateEvent::clearInit() {
    if (buttonEvent) buttonEvent->ButtonPressedEvent.Remove(_onPressed);
    _events.UnRegisterAll();
    ResetInit();
}

const Strategies::SlotSymbolStrategy* DA2AnimateEvent::Symbol() const {
    const auto* place = Owner().GetAbove<Strategies::SymbolOfArt>();
    return place ? place->Symbol.Get() : nullptr;
}

void DA2AnimateEvent::HandleReelEvent(const Value& reel) {
    const auto* symbol = Symbol();
    const int32_t ownReel = symbol ? symbol->ReelIndex : currentReel;
    const int32_t eventReel = reel.Is<int32_t>() ? reel.As<int32_t>()
                              : reel.Is<Strategies::SlotReelStrategy>()
                                  ? reel.As<Ref<Strategies::SlotReelStrategy>>()->ReelIndex
                                  : -1;
    if (OptionReels == ReelOptions::ALL || ownReel == eventReel) HandleEvent();
}

void DA2AnimateEvent::HandleSymbolEvent(const Value& place) {
    const auto* symbol = Symbol();
    if (!symbol || !place.Is<std::vector<int32_t>>()) return;
    const auto& reelAndRow = place.As<std::vector<int32_t>>();
    if (reelAndRow.size() > 1 && reelAndRow[0] == symbol->ReelIndex && reelAndRow[1] == symbol->RowIndex) HandleEvent();
}

void DA2AnimateEvent::HandleWinCelebrationEvent(const Value& level) {
    const auto& ownLevel = TypeOf<WinLevels>().Enumerators()[static_cast<size_t>(winEventLevel)].name;
    if (winEventLevel == WinLevels::ALL || (level.Is<std::string>() && level.As<std::string>() == ownLevel))
        HandleEvent();
}

void DA2AnimateEvent::HandleEvent(const Value&) {
    if (RequireActive && !Owner().IsActive()) return;
    if (usingDevUtils) {
        if (!MeetsCondition()) return;
        UpdateWritableModel();
        SlotGame& game = SlotGame::Of(*this);
        if (!soundEffect.empty())
            game.Events->DispatchEvent(CoreEvents::SOUND_EVENT,
                                       SoundEventData{.SoundName = soundEffect, .AfterDelay = soundDelay});
        game.Events->DispatchEvent(EventName);
    }
    float stagger = 0;
    // Iterates over a copy, because activating an object may change the list.
    for (const SceneObjectInstance& instance : std::vector(SceneObjects)) {
        instance.action.Perform(instance.go.Get(), stagger);
        stagger += StaggerDelay;
    }
}

bool DA2AnimateEvent::MeetsCondition() const {
    if (WritableModelConditon.empty()) return true;
    const Value* value = SlotGame::Of(*this).Values.Find(WritableModelConditon);
    if (!value || !value->Is<int32_t>()) {
        QzLogger::LogError("Slots", "{0} depends on {1}, which isn't a whole number.", Owner().Name,
                           WritableModelConditon);
        return false;
    }
    const int32_t found = value->As<int32_t>();
    switch (writableModelConditionType) {
    case writableModelLogic::GREATER: return found > writableModelConditionInt;
    case writableModelLogic::LESS: return found < writableModelConditionInt;
    case writableModelLogic::BETWEEN: return found >= writableModelConditionInt && found <= writableModelConditionInt2;
    case writableModelLogic::EQUAL: return found == writableModelConditionInt;
    }
    return true;
}

void DA2AnimateEvent::UpdateWritableModel() const {
    if (WritableModelSave.empty()) return;
    WritableModel& values = SlotGame::Of(*this).Values;
    switch (writableModelSaveType) {
    case writableModelOperations::ADD: return values.Modify<int32_t>(WritableModelSave, writableModelSaveInt);
    case writableModelOperations::SET: return values.Set(WritableModelSave, writableModelSaveInt);
    case writableModelOperations::CLEAR: return values.Unset(WritableModelSave);
    }
}

void DA2AnimateEventObject::Describe(DescriptionOf<DA2AnimateEventObject>& type) {
    type.Base<Component>();
    type.Constructor<>();
    DescribeAction(type, &DA2AnimateEventObject::_action);
    type.Method("Activate", &DA2AnimateEventObject::Activate);
}

} // namespace ZodaDerira2
