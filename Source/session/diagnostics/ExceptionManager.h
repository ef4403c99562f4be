#pragma once
// Handles the client's failures: logs and reports each of them, and shows the player a message box if necessary.
//
//     exceptions->HandleException(failure, ExceptionPresentation::Normal);      // shows a message with an OK button
//     exceptions->HandleException(failure, ExceptionPresentation::RetryOrExit, {.Retry = [this] { Connect(); }});
//     exceptions->HandleException(failure, ExceptionPresentation::Minor);       // only logs and reports the failure
//
// Only one message box is shown at a time. Failures that occur while it is open are only reported, unless they force a
// reset: those are shown once it is closed. If the player has to answer a message, call WaitUntilNotShowing() before
// HandleException(). Failures of forgotten tasks and of commands are handled automatically. Errors and warnings in the
// log are reported as well if the server has asked for them.
#include "runtime/tasks/AggregateException.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/ui/root/UIManager.h"
#include "session/diagnostics/ExceptionReports.h"

namespace Brackwen::Client {

enum class ExceptionPresentation : int32_t { ForceReset, ForceExit, RetryOrExit, Normal, Minor };

struct ExceptionOptions {
    std::string Title = {}, Message = {}; // if empty, the default texts for this kind of failure are used
    std::string FallbackMessage = {};     // replaces the generic "something went wrong"
    std::string ContextHint = {};         // added to the log message
    std::function<void()> Closed = {};    // for Normal: called when the player closes the message
    std::function<void()> Retry = {};     // for RetryOrExit: called when the player chooses to retry
};

class ExceptionManager final : public Object, public DeferredClient::IExceptionHandler {
public:
    explicit ExceptionManager(const Ref<Container>& services);
    ~ExceptionManager() override;

    void HandleException(const std::exception_ptr& failure, ExceptionPresentation presentation,
                         const ExceptionOptions& options = {});
    bool TryHandle(const std::exception_ptr& failure) override; // false if the server only refused a command

    bool IsShowing() const;
    Task<> WaitUntilNotShowing();
    void SetSuppressPopups(bool isSuppressed) { _suppressPopups = isSuppressed; }

    void ResendClientExceptions() { _reports->Resend(); }

    // Sends debug information to the server. Does nothing if there is no session.
    void SendDebugLog(const std::string& message);
    void SendDebugState(const std::string& message); // includes the player's whole state

private:
    void OnSessionCreated(const MetaSessionCreated& event);
    void OnLogged();
    void HandleForgottenTaskException(const AggregateException& failure);
    void Show(const std::exception_ptr& failure, ExceptionPresentation presentation, const ExceptionOptions& options);
    Task<> ShowNext(std::exception_ptr failure, ExceptionOptions options);
    void ShowPopup(const ExceptionOptions& options, const std::string& button, const std::string& trace,
                   ExceptionPresentation presentation, bool isPlayedElsewhere);
    void SendDebugInfo(Dictionary<std::string, std::string> info, const std::string& message);

    const WeakRef<Container> _services;
    const Handle<UIManager> _ui;
    const Ref<ExceptionReports> _reports;
    Subscriber _subscriber;
    std::vector<int32_t> _boxes; // ids of all message boxes so far, because several may be queued behind a dialog
    bool _suppressPopups = false;
    bool _reportsErrors = false, _reportsWarnings = false; // whether the server has asked for them
    bool _isReportingLog = false;
};

} // namespace Brackwen::Client
