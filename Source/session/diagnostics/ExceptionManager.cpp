#include "session/diagnostics/ExceptionManager.h"

#include "content/compiler/InterpolatedLocString.h"
#include "content/patches/InvalidDCCVersionException.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "engine/device/DiskFullException.h"
#include "game/EnvConfig.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/MetaSimulation.h"
#include "game/player/Player.h"
#include "runtime/IsCausedBy.h"
#include "runtime/tasks/Delay.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/GameClientServices.h"
#include "screens/IGameRestart.h"
#include "screens/frame/IEngineUtils.h"
#include "screens/frame/TaskExtensions.h"
#include "serialization/SerializationUtil.h"
#include "session/SessionExceptions.h"
#include "session/SharedValueFetcher.h"
#include "session/accounts/AccountServer.h"
#include "session/delivery/assets/ManifestLoader.h"
#include "session/diagnostics/FailureText.h"
#include "session/online/QzNetworkingExtensions.h"
#include "session/online/RESTfulConnection.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/transport/TcpSocket.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using DCC::Shared::InvalidDCCVersionException;
using DeferredClient::ForgetTask;
using Multiplayer::SocketException;
using Box = GenericMessageBoxOption;

namespace {

// Returns whether the failure is exactly a T. Classes that derive from T have texts of their own, or none.
template<class T> bool IsExactly(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const T& known) {
        return typeid(known) == typeid(T);
    } catch (...) {
        return false;
    }
}

// Returns whether the player's state is unusable after this failure, so that the game has to restart.
bool RequiresReset(const std::exception_ptr& failure) {
    return IsExactly<OutOfSyncException>(failure) || IsExactly<InvalidProtodataVersionException>(failure) ||
           IsExactly<InvalidDCCVersionException>(failure);
}

// The texts that players see for one kind of failure. FindKnownFailure() uses the first entry that fits.
struct KnownFailure {
    bool (*fits)(const std::exception_ptr& failure);
    const Ref<LocalizedString>& title;
    const Ref<LocalizedString>& message;
    int32_t titleId = 0, messageId = 0; // ids of texts in the content that replace `title` and `message`
    int32_t buttonId = 0;               // id of a text in the content that replaces the button's default label
};

const KnownFailure* FindKnownFailure(const std::exception_ptr& failure) {
    using S = BuiltInLocStrings;
    static const KnownFailure cKnownFailures[] = {
        {IsCausedBy<Engine::DiskFullException>, S::DISK_FULL, S::PROMPT_NO_ROOM},
        {IsCausedBy<Engine::UnwritableFileException>, S::ERROR, S::PROMPT_UNWRITABLE},
        {IsCausedBy<UnreadablePlayerException>, S::ERROR, S::PROMPT_UNREADABLE},
        {IsCausedBy<SessionReplacedException>, S::ERROR, S::ERROR_GENERIC_RESET, Strings::SessionReplacedTitle,
         Strings::SessionReplacedBody, Strings::SessionReplacedButton},
        {IsCausedBy<BannedUserException>, S::ERROR, S::BANNED_USER},
        {IsCausedBy<UnauthorizedException>, S::ERROR, S::FAILED_TO_AUTH_AT_SERVER},
        {IsCausedBy<SessionResponseException>, S::NETWORK_ERROR, S::UNABLE_TO_CONNECT, Strings::SessionUnreachableTitle,
         Strings::SessionUnreachableBody},
        {IsExactly<OutOfSyncException>, S::ERROR, S::ERROR_GENERIC_RESET},
        {IsExactly<InvalidProtodataVersionException>, S::ERROR, S::ERROR_GENERIC_RESET,
         Strings::InvalidProtodataVersionTitle, Strings::InvalidProtodataVersionBody},
        {IsExactly<InvalidDCCVersionException>, S::ERROR, S::ERROR_GENERIC_RESET, Strings::InvalidDCCVersionTitle,
         Strings::InvalidDCCVersionBody},
        {IsExactly<QzAuthServerConnectionException>, S::ERROR, S::FAILED_TO_AUTH_AT_SERVER},
        {IsExactly<QzAuthGeneralProviderException>, S::ERROR, S::FAILED_TO_AUTH_AT_PROVIDER},
        {IsExactly<QzAuthException>, S::ERROR, S::FAILED_TO_AUTH_AT_SERVER},
        {IsExactly<SocketException>, S::NETWORK_ERROR, S::UNABLE_TO_CONNECT},
        {IsExactly<Engine::QzHttpException>, S::NETWORK_ERROR, S::UNABLE_TO_CONNECT},
        {IsExactly<FetchedValueNotInResponseException>, S::NETWORK_ERROR, S::UNABLE_TO_CONNECT},
        {IsExactly<FetchAssetManifestException>, S::NETWORK_ERROR, S::NETWORK_ERROR_PROMPT},
        {IsCausedBy<FetchConfigException>, S::NETWORK_ERROR, S::NETWORK_ERROR_PROMPT},
    };
    const auto found =
        std::ranges::find_if(cKnownFailures, [&](const KnownFailure& known) { return known.fits(failure); });
    return found == std::end(cKnownFailures) ? nullptr : &*found;
}

std::string ContentText(Container& services, int32_t id) {
    const auto content = services.TryResolve<IProtoResolver>();
    return id != 0 && content ? TextIn(*content, id) : "";
}

} // namespace

ExceptionManager::ExceptionManager(const Ref<Container>& services)
    : _services(services), _ui(services->Resolve<UIManager>().Get()), _reports(New<ExceptionReports>(*services)) {
    DeferredClient::AddOnForgottenTaskException(WeakDelegate(this, &ExceptionManager::HandleForgottenTaskException));
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &ExceptionManager::OnSessionCreated});
}

ExceptionManager::~ExceptionManager() {
    DeferredClient::RemoveOnForgottenTaskException(WeakDelegate(this, &ExceptionManager::HandleForgottenTaskException));
}

void ExceptionManager::OnSessionCreated(const MetaSessionCreated& event) {
    _reports->SendPending();
    const MetaSessionConfiguration& wanted = event.Session->Configuration();
    _reportsErrors = wanted.SendLogErrorsToServer;
    _reportsWarnings = wanted.SendLogWarningsToServer;
    if (!QzLogger::BufferedLogger) return;
    const auto listener = WeakDelegate(this, &ExceptionManager::OnLogged);
    QzLogger::BufferedLogger->RemoveOnWrite(listener);
    if (_reportsErrors || _reportsWarnings) QzLogger::BufferedLogger->AddOnWrite(listener);
}

// Reports the newest message in the log if the server has asked for messages of its level. Skips messages that are
// logged while reporting, and exceptions, because those are reported separately.
void ExceptionManager::OnLogged() {
    const Ref<Container> services = _services.Lock();
    if (_isReportingLog || !services ||
        services->Resolve<DeferredClient::IEngineUtils>()->EngineThreadID() != std::this_thread::get_id())
        return;
    _isReportingLog = true;
    bool isNewest = true;
    QzLogger::BufferedLogger->ReverseForeach([&](const Utils::BufferedChannelLogger::Entry& entry) {
        const bool isWanted = (entry.Level == LoggingLevel::Error && _reportsErrors) ||
                              (entry.Level == LoggingLevel::Warning && _reportsWarnings);
        if (!std::exchange(isNewest, false) || entry.Category == "Exception" || !isWanted) return;
        const std::string text = "[" + entry.Category + "] " + entry.Message;
        _reports->Report(text, text, false);
    });
    _isReportingLog = false;
}

void ExceptionManager::HandleException(const std::exception_ptr& failure, ExceptionPresentation presentation,
                                       const ExceptionOptions& options) {
    const FailureText text = FailureText::Of(failure);
    if (RequiresReset(failure)) presentation = ExceptionPresentation::ForceReset;
    QzLogger::LogError("Exception", "Exception: {0} - Context: {1}", text.trace,
                       options.ContextHint.empty() ? "<Not provided>" : options.ContextHint);
    // If the game has to restart, its message is shown as soon as the open message box is closed.
    const bool waits = presentation == ExceptionPresentation::ForceReset && IsShowing();
    const bool shows = presentation != ExceptionPresentation::Minor && !_suppressPopups && (waits || !IsShowing());
    _reports->Report(text.message, text.trace, shows);
    if (!shows) return;
    if (!waits) return Show(failure, presentation, options);
    const SynchronizationContext::Scope scope(_ui->GetWorld().MainThread);
    ForgetTask(ShowNext(failure, options));
}

Task<> ExceptionManager::ShowNext(std::exception_ptr failure, ExceptionOptions options) {
    const Ref<ExceptionManager> self = RefTo(this);
    while (IsShowing()) co_await Yield(); // to the next frame
    Show(failure, ExceptionPresentation::ForceReset, options);
}

void ExceptionManager::Show(const std::exception_ptr& failure, ExceptionPresentation presentation,
                            const ExceptionOptions& options) {
    const KnownFailure* known = FindKnownFailure(failure);
    const Ref<Container> services = _services.Lock();
    const auto choose = [&](const std::string& given, int32_t id, const Ref<LocalizedString>& builtIn) {
        const std::string content = given.empty() ? ContentText(*services, id) : given;
        return content.empty() ? TextOf(builtIn) : content;
    };
    const std::string title =
        choose(options.Title, known ? known->titleId : 0, known ? known->title : BuiltInLocStrings::ERROR);
    const bool isGeneric =
        !known || (known->messageId == 0 && known->message == BuiltInLocStrings::ERROR_GENERIC_RESET);
    const std::string& message = options.Message.empty() && isGeneric ? options.FallbackMessage : options.Message;
    ExceptionOptions shown = options;
    shown.Title = title;
    shown.Message =
        choose(message, known ? known->messageId : 0, known ? known->message : BuiltInLocStrings::ERROR_GENERIC_RESET);
    ShowPopup(shown, known ? ContentText(*services, known->buttonId) : "", FailureText::Of(failure).trace, presentation,
              IsCausedBy<SessionReplacedException>(failure));
}

bool ExceptionManager::TryHandle(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const SoftServerFirstFailureException&) {
        return false;
    } catch (const OperationCanceledException&) {
        return true; // the failure that cancelled the commands is shown separately
    } catch (...) {
        HandleException(failure, ExceptionPresentation::ForceReset);
        return true;
    }
}

void ExceptionManager::HandleForgottenTaskException(const AggregateException& failure) {
    HandleException(failure.Cause(), ExceptionPresentation::Normal);
}

bool ExceptionManager::IsShowing() const {
    return _ui && std::ranges::any_of(_boxes, [&](int32_t id) { return _ui->StackPanelManager->IsPanelDisplayed(id); });
}

Task<> ExceptionManager::WaitUntilNotShowing() {
    while (IsShowing()) co_await Yield(); // resumes in the next frame
}

static Task<> RetryInASecond(Ref<IClock> clock, std::function<void()> retry) {
    co_await Delay(*clock, TimeSpan::FromSeconds(1));
    retry();
}

// The device's back button does the same as the box's main button, so players can't use it to skip a failure. If the
// player has started a session on another device, the back button quits the game instead, because a restart would end a
// round on that device.
void ExceptionManager::ShowPopup(const ExceptionOptions& options, const std::string& button, const std::string& trace,
                                 ExceptionPresentation presentation, bool isPlayedElsewhere) {
    const Ref<Container> services = _services.Lock();
    const auto quit = [services = _services] { services.Lock()->Resolve<GameClientServices>()->Quit(); };
    const Ref<LocalizedString>* label = &BuiltInLocStrings::OK;
    std::function<void()> action = options.Closed;
    switch (presentation) {
    case ExceptionPresentation::ForceReset:
        label = &BuiltInLocStrings::RESET;
        action = [services = _services] { services.Lock()->Resolve<IGameRestart>()->RestartAppDueToBadGameState(); };
        break;
    case ExceptionPresentation::ForceExit:
        label = &BuiltInLocStrings::EXIT;
        action = quit;
        break;
    case ExceptionPresentation::RetryOrExit:
        if (!options.Retry)
            QzLogger::LogError("ExceptionManager",
                               "If the exceptionOption is RetryOrExit, then retryCallback must not be null");
        label = &BuiltInLocStrings::RETRY;
        action = [clock = services->Resolve<IClock>(), retry = options.Retry ? options.Retry : quit] {
            ForgetTask(RetryInASecond(clock, retry));
        };
        break;
    default: break;
    }
    std::vector<Box> buttons{{.ButtonText = button.empty() ? TextOf(*label) : button,
                              .ButtonCallback = action,
                              .ButtonTransition = Box::Transition::CloseWithoutAnyAction,
                              .IsDefaultAction = true,
                              .IsPressedByBack = !isPlayedElsewhere}};
    if (presentation == ExceptionPresentation::RetryOrExit || isPlayedElsewhere)
        buttons.push_back({.ButtonText = TextOf(BuiltInLocStrings::EXIT),
                           .ButtonCallback = quit,
                           .ButtonTransition = Box::Transition::CloseWithoutAnyAction,
                           .IsPressedByBack = isPlayedElsewhere});
    const bool isForTesters = services->Resolve<Sim::GlobalContexts::Env>()->Config.IsDebugEnv;
    _boxes.push_back(_ui->StackPanelManager->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, options.Title, options.Message, false, StackInsertPosition::Active,
        std::move(buttons), isForTesters ? trace : "",
        [action](BrackwenStackedPanel& box) { box.CloseAction = action; }));
}

static Ref<MetaSimulation> FindPlayer(Container& services) {
    const auto provider = services.TryResolve<ISimulationProvider<MetaSimulation>>();
    return provider ? provider->Sim() : nullptr;
}

void ExceptionManager::SendDebugInfo(Dictionary<std::string, std::string> info, const std::string& message) {
    const Ref<Container> services = _services.Lock();
    const auto session =
        services->Has<MetaSessionProvider>() ? services->Resolve<MetaSessionProvider>()->Session() : nullptr;
    if (!session) return;
    if (const auto sim = FindPlayer(*services)) info["qzid"] = TextOf(sim->Player()->QzID());
    const auto build = services->Resolve<QzConfig>()->GetValue<std::string>("client");
    if (!build.empty()) info["build"] = build;
    if (!message.empty()) info["message"] = message;
    session->SendDebugInfo(std::move(info));
}

void ExceptionManager::SendDebugLog(const std::string& message) {
    if (QzLogger::BufferedLogger)
        SendDebugInfo({{"log", QzLogger::BufferedLogger->GetFullLogText(INT32_MAX)}}, message);
}

void ExceptionManager::SendDebugState(const std::string& message) {
    if (const auto sim = FindPlayer(*_services.Lock()))
        SendDebugInfo({{"state", Serialization::SerializationUtil::SerializeToBase64(sim)}}, message);
}

} // namespace Brackwen::Client
