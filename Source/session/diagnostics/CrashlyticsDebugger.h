#pragma once
// Adds context to crash reports: the login steps that have started and finished, the scene, and the last opened panel.
//
//     debugger->OnStartLF(ELoginFlowStep::Load_Simulation);
//     debugger->OnFinishLF(ELoginFlowStep::Load_Simulation);
//     debugger->Raise(LoginDiagnosticsEventSource::ON_EXCEPTION, "load_simulation", message);
//
// The service container provides a CrashlyticsDebugger. Each login step and each call of Raise() also publishes a
// CrashlyticsCustomEvent on the presentation domain.
#include "core/events/Subscriber.h"
#include "screens/ClientReports.h"

namespace Brackwen::Client {

struct UIPanelShownEvent;

enum class ELoginFlowStep : int32_t {
    NA,
    Start_Timing_Action_Block,
    Retrieve_Client_Config,
    Config_System_For_Session,
    Load_Localization,
    Load_Initial_Assets,
    Load_Proto_Data,
    Set_Device_Level_Action_Block,
    Authentication,
    Populate_Sim_Command_Handlers,
    Create_Session,
    Broadcast_Session_Created_Event_Action_Block,
    Config_Env_Action_Block,
    Load_Simulation,
    Load_Session_Assets,
    Init_Audio_Action_Block,
    Host_Simulation,
    Init_Session_Systems,
    DCC_Initialization,
    Wait_For_API_Products_Action_Block,
    Start_Preload_Action_Block,
    Enter_Metagame
};

enum class LoginDiagnosticsEventSource : int32_t {
    UNKNOWN,
    ON_PANEL_SHOWN,
    ON_SCENE_TRANSITION,
    ON_LOGIN_FLOW_STEP_STARTED,
    ON_LOGIN_FLOW_STEP_FINISHED,
    ON_EXCEPTION,
    ON_WARNING
};
void Describe(DescriptionOf<LoginDiagnosticsEventSource>& type);

struct CrashlyticsCustomEvent {
    LoginDiagnosticsEventSource source = LoginDiagnosticsEventSource::UNKNOWN;
    std::string step, startedLoginFlowSteps, finishedLoginFlowSteps, message;
};

class CrashlyticsDebugger final : public Object {
public:
    explicit CrashlyticsDebugger(Ref<ICrashReporter> reporter = {}); // if `reporter` is null, messages go to the log

    void OnStartLF(ELoginFlowStep step);
    void OnFinishLF(ELoginFlowStep step);
    // Also clears the recorded login steps if `next` is the city scene.
    void LogSceneChanged(const std::string& current, const std::string& next);
    void LogSceneLoaded(const std::string& scene);
    void LogSceneUnloaded(const std::string& scene);
    void ClearLoginFlowLog() {
        _started = {};
        _finished = {};
    }

    void Raise(LoginDiagnosticsEventSource source, const std::string& step, const std::string& message) const;
    void Log(const std::string& message) const;

private:
    struct Steps {
        std::string codes; // the codes of the steps, each followed by ", "
        int32_t count = 0;
    };
    void Record(Steps& steps, ELoginFlowStep step, const char* key, const char* format);
    void SetKey(const std::string& key, const std::string& value) const;
    void OnPanelShown(const UIPanelShownEvent& event);

    const Ref<ICrashReporter> _reporter;
    Subscriber _subscriber;
    Steps _started, _finished;
};

} // namespace Brackwen::Client
