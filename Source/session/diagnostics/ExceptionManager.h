#pragma once
// Handles the client's failures: each is logged and reported, and the player sees as much of it as necessary.
//
//     exceptions->HandleException(failure, ExceptionPresentation::Normal);      // "Uh oh! Something went wrong!", Ok
//     exceptions->HandleException(failure, ExceptionPresentation::RetryOrExit, {.Retry = [this] { Connect(); }});
//     exceptions->HandleException(failure, ExceptionPresentation::Minor);       // the player sees nothing
//
// Only one message box is shown at a time. What fails in the meantime is only reported, or shown next if it forces a
// reset. Code that needs the player's answer waits for WhenNothingShows() first. Failures of forgotten tasks and of
// commands get here automatically, and so do errors and warnings of the log if the server wants them.
#include "runtime/tasks/AggregateException.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/ui/root/UIManager.h"
#include "session/diagnostics/ExceptionReports.h"

namespace Brackwen::Client {

enum class ExceptionPresentation : int32_t { ForceReset, ForceExit, RetryOrExit, Normal, Minor };

struct ExceptionOptions {
    std::string Title = {}, Message = {}; // empty: the known texts for such failures
    std::string FallbackMessage = {};     // replaces "something went wrong"
    std::string ContextHint = {};         // for the log
    std::function<void()> Closed = {};    // for Normal: called when the player closes the message
    std::function<void()> Retry = {};     // for RetryOrExit: called when the player wants to retry
};

class ExceptionManager final : public Object, public DeferredClient::IExceptionHandler {
public:
    explicit ExceptionManager(const Ref<Container>& services);
    ~ExceptionManager() override;

    void HandleException(const std::exception_ptr& failure, ExceptionPresentation presentation,
                         const ExceptionOptions& options = {});
    bool TryHandle(const std::exception_ptr& failure) override; // false if the server only refused a command

    bool IsShowing() const;
    Task<> WhenNothingShows();
    void SetSuppressPopups(bool isSuppressed) { _suppressPopups = isSuppressed; }

    void ResendClientExceptions() { _reports->Resend(); }

    // These send debug information to the server, if there is one.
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
    std::vector<int32_t> _boxes; // the ids of all message boxes so far, because several may wait behind a dialog
    bool _suppressPopups = false;
    bool _reportsErrors = false, _reportsWarnings = false; // whether the server wants these from the log
    bool _isReportingLog = false;
};

} // namespace Brackwen::Client
