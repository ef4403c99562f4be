#include "session/diagnostics/CrashlyticsDebugger.h"

#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "screens/ui/panels/PanelBase.h"

namespace Brackwen::Client {

using Sim::ClientEventDomains::Presentation;

QZ_ENUMERATION(LoginDiagnosticsEventSource, UNKNOWN, ON_PANEL_SHOWN, ON_SCENE_TRANSITION, ON_LOGIN_FLOW_STEP_STARTED,
               ON_LOGIN_FLOW_STEP_FINISHED, ON_EXCEPTION, ON_WARNING)

namespace {

struct Step {
    const char* name;
    const char* code;
};
constexpr Step cSteps[] = {
    {"NA", "N/A"},
    {"Start_Timing_Action_Block", "F1A1"},
    {"Retrieve_Client_Config", "F1B1"},
    {"Config_System_For_Session", "F1B2"},
    {"Load_Localization", "F1B3"},
    {"Load_Initial_Assets", "F1B4"},
    {"Load_Proto_Data", "F1B5"},
    {"Set_Device_Level_Action_Block", "F1B6"},
    {"Authentication", "F1C0"},
    {"Populate_Sim_Command_Handlers", "F1C1"},
    {"Create_Session", "F1C2"},
    {"Broadcast_Session_Created_Event_Action_Block", "F1C3"},
    {"Config_Env_Action_Block", "F1C4"},
    {"Load_Simulation", "F1D1"},
    {"Load_Session_Assets", "F1D2"},
    {"Init_Audio_Action_Block", "F1D3"},
    {"Host_Simulation", "F1D4"},
    {"Init_Session_Systems", "F1C5"},
    {"DCC_Initialization", "F1A2"},
    {"Wait_For_API_Products_Action_Block", "F1A3"},
    {"Start_Preload_Action_Block", "F1A4"},
    {"Enter_Metagame", "F1A5"},
};
static_assert(std::size(cSteps) == static_cast<size_t>(ELoginFlowStep::Enter_Metagame) + 1);

} // namespace

CrashlyticsDebugger::CrashlyticsDebugger(Ref<ICrashReporter> reporter) : _reporter(std::move(reporter)) {
    _subscriber.SubscribeGlobal(Presentation(), {this, &CrashlyticsDebugger::OnPanelShown});
}

void CrashlyticsDebugger::Log(const std::string& message) const {
    if (_reporter)
        _reporter->Log("[CrashlyticsDebugger] " + message);
    else
        QzLogger::LogDebug("CrashlyticsDebugger", "{0}", message);
}

void CrashlyticsDebugger::SetKey(const std::string& key, const std::string& value) const {
    if (_reporter) _reporter->SetCustomKey(key, value);
}

void CrashlyticsDebugger::OnStartLF(ELoginFlowStep step) {
    Record(_started, step, "StartedLFSteps", "LF, Started {0}: {1}");
    Raise(LoginDiagnosticsEventSource::ON_LOGIN_FLOW_STEP_STARTED, cSteps[static_cast<size_t>(step)].name, "");
}
void CrashlyticsDebugger::OnFinishLF(ELoginFlowStep step) {
    Record(_finished, step, "FinishedLFSteps", "LF, == Finished {0}: {1}");
    Raise(LoginDiagnosticsEventSource::ON_LOGIN_FLOW_STEP_FINISHED, cSteps[static_cast<size_t>(step)].name, "");
}

void CrashlyticsDebugger::Record(Steps& steps, ELoginFlowStep step, const char* key, const char* format) {
    steps.codes += std::string(cSteps[static_cast<size_t>(step)].code) + ", ";
    ++steps.count;
    SetKey(key, steps.codes);
    Log(Format(format, steps.count, steps.codes));
}

void CrashlyticsDebugger::Raise(LoginDiagnosticsEventSource source, const std::string& step,
                                const std::string& message) const {
    PublishGlobal(Presentation(), CrashlyticsCustomEvent{source, step, _started.codes, _finished.codes, message});
}

void CrashlyticsDebugger::OnPanelShown(const UIPanelShownEvent& event) {
    if (!event.Panel || event.Panel->Owner().Name.empty()) return;
    SetKey("LATEST_OPENED_PANEL", event.Panel->Owner().Name);
    Log("Open Panel: " + event.Panel->Owner().Name);
}

void CrashlyticsDebugger::LogSceneChanged(const std::string& current, const std::string& next) {
    const auto nameOf = [](const std::string& name) { return name.empty() ? "null" : name; };
    SetKey("CURRENT_SCENE", nameOf(current));
    SetKey("NEXT_SCENE", nameOf(next));
    Log("Move from `" + nameOf(current) + "` scene to `" + nameOf(next) + "` scene");
    if (next == "DrevaskStrip") ClearLoginFlowLog();
}

// Scenes are always loaded additively, so "mode" and "allowLoadScene" never change.
void CrashlyticsDebugger::LogSceneLoaded(const std::string& scene) {
    Log(Format("Scene loaded: {0} mode: {1} allowLoadScene:{2}", scene, "Additive", "null"));
}
void CrashlyticsDebugger::LogSceneUnloaded(const std::string& scene) {
    Log(Format("Scene unloaded: {0} allowLoadScene:{1}", scene, "null"));
}

} // namespace Brackwen::Client
