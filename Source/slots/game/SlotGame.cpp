#include "slots/game/SlotGame.h"

#include "runtime/tasks/UnseenFailures.h"
#include "slots/game/GameApi.h"

namespace ZodaDerira2 {

SlotGame::SlotGame(Component& entry) : Models(*this), _entry(&entry) {
    Events->RegisterEvent("WritableModelAddKey", HandlerOf(this, &SlotGame::Handle_WritableModelAddKey));
}

void SlotGame::Handle_WritableModelAddKey(const Value& data) {
    if (!data.Is<WritableModelEventData>()) return;
    const auto& added = data.As<WritableModelEventData>();
    Values.Set(added.key, added.data);
}

SlotGame& SlotGame::Of(const SceneObject& object) {
    if (const GameApi* api = object.GetAbove<GameApi>(); api && api->Game()) return *api->Game();
    throw InvalidOperationException(object.Name + " is in no slot machine.");
}

Routine SlotGame::WhenEnded(RoutineId routine) const {
    while (GetWorld().Routines.IsRunning(routine)) co_await NextFrame();
}

Routine SlotGame::CatchAndReport(Routine routine) {
    try {
        co_await std::move(routine);
    } catch (...) {
        ReportUnseenFailure(std::current_exception());
    }
}

void SlotGame::DispatchEventAfterDelay(EventName event, Value data, float seconds) {
    GetWorld().Animations.CallLater(_entry, seconds,
                                    [events = Events, name = std::string(event.text), data = std::move(data)] {
                                        events->DispatchEvent(name, data);
                                    });
}

Routine SlotGame::GetText(std::string bundle, std::string path, std::optional<std::string>& text, std::string* why) {
    const auto loaded = std::make_shared<std::optional<std::string>>();
    const auto failure = std::make_shared<std::optional<std::string>>();
    co_await WhenEnded(Host->GetStringFromFile(
        bundle, path, [loaded](const std::string& answer) { *loaded = answer; },
        [failure](const std::string& reason) { *failure = reason; }));
    text = *loaded;
    if (why)
        *why = failure->value_or("");
    else if (*failure)
        LogMissing(bundle, path, **failure);
}

void SlotGame::LogMissing(const std::string& bundle, const std::string& path, const std::string& why) {
    QzLogger::LogError("Slots", "Unable to load: bundle[ {0} / {1}], error code: {2}", bundle, path, why);
}

void SlotGame::UpdateChipDisplay(bool rollup, bool playSound) const {
    Events->DispatchEvent("UpdateChipDisplay",
                          Dictionary<std::string, bool>{{"rollup", rollup}, {"playSound", playSound}});
}

int32_t SlotGame::BaseBet() const {
    const GameDataConfig& data = Configuration.GameData;
    if (data.ShouldUseCostDescription) return static_cast<int32_t>(Values.Get<int64_t>("CostToPlay"));
    return data.NumberOfPaylines + data.SideWager;
}

int32_t SlotGame::PlayerLevel() const {
    static constexpr int32_t cAllUnlocked = 999;
    const int32_t level = Host->PlayerLevel();
    return level < 1 ? cAllUnlocked : level;
}
std::vector<int32_t> SlotGame::BetTierUnlockLevels() const {
    return Host->BetTierUnlockLevels().value_or(std::vector<int32_t>{1});
}

} // namespace ZodaDerira2
