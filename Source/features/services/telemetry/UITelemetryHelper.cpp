#include "features/services/telemetry/UITelemetryHelper.h"

#include "game/player/Player.h"
#include "game/telemetry/BrackwenTelemetry.h"

namespace Brackwen::Client {

static constexpr int64_t cFirstFrame = 5; // nothing is reported before this frame, because the screen isn't shown yet

void UITelemetryHelper::TouchCoord(float x, float y) {
    _x = x;
    _y = y;
    _touchFrame = _frameCount;
}

void UITelemetryHelper::ButtonTap(const std::string& buttonId, const std::string& actionName,
                                  const std::vector<std::string>& dataKeyRoots) {
    _button = {_frameCount, buttonId, actionName};
    if (dataKeyRoots.empty()) return; // a closing panel has no keys: keep those of the button that closed it
    _dataKeyRoots = dataKeyRoots;
    _keysFrame = _frameCount;
}

void UITelemetryHelper::ScreenTransition(const std::string& previousPanelId, const std::string& nextPanelId) {
    _panels = {_frameCount, previousPanelId, nextPanelId};
}

// Counts as a touch, so that Update() reports the transition.
void UITelemetryHelper::ActivePanelScreenTransition(const std::string& previousPanelId,
                                                    const std::string& nextPanelId) {
    ScreenTransition(previousPanelId, nextPanelId);
    _touchFrame = _frameCount;
}

void UITelemetryHelper::ScreenTransitionWithSubstate(const std::string& nextPanelId, const std::string& substateId) {
    _substate = {_frameCount, nextPanelId, substateId};
}

void UITelemetryHelper::EmitUIInteractionEvent(const std::string& buttonId, const std::string& actionName) {
    const Ref<MetaSimulation> player = _player->Sim();
    Sim::BrackwenTelemetry::Emit(_telemetry, TelemetryType::ScreenInteraction,
                                 {{"x", _x},
                                  {"y", _y},
                                  {"buttonId", buttonId},
                                  {"actionName", actionName},
                                  {"FTUEStep", player ? player->FTUEStepCount() : 0}});
}

void UITelemetryHelper::Update(float) {
    if (_frameCount >= cFirstFrame && _touchFrame == _frameCount - 2) Emit();
    ++_frameCount;
}

void UITelemetryHelper::Emit() const {
    static const Report sNone;
    const Report& button = IsRecent(_button) ? _button : sNone;
    const Report& panels = IsRecent(_panels) ? _panels : sNone;
    const Report& substate = IsRecent(_substate) ? _substate : sNone;
    std::string previous = panels.first.empty() ? _scene() : panels.first, action = button.second;
    // In bonus rounds, the button's keys contain the action and the panel.
    if (_keysFrame >= _frameCount - 2 && _dataKeyRoots.size() > 2 && _dataKeyRoots[0] == "bonus_round") {
        if (!_dataKeyRoots[1].empty()) action = _dataKeyRoots[1];
        if (!_dataKeyRoots[2].empty()) previous = _dataKeyRoots[2];
    }
    const Ref<MetaSimulation> player = _player->Sim();
    Sim::BrackwenTelemetry::Emit(_telemetry, TelemetryType::ScreenTransition,
                                 {{"coordX", _x},
                                  {"coordY", _y},
                                  {"buttonId", button.first},
                                  {"actionName", action},
                                  {"previousPanelId", previous},
                                  {"nextPanelId", IsRecent(_substate) ? substate.first : panels.second},
                                  {"substateId", substate.second},
                                  {"qzid", player ? std::to_string(player->Player()->QzID()) : ""}},
                                 player ? std::optional(player->Now()) : std::nullopt);
}

} // namespace Brackwen::Client
