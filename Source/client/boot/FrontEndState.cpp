#include "client/boot/FrontEndState.h"

#include "runtime/IsCausedBy.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/GameClientServices.h"
#include "screens/frame/TaskExtensions.h"
#include "session/SessionExceptions.h"
#include "session/accounts/AccountServer.h"

namespace Brackwen::Client {

using Box = GenericMessageBoxOption;

FrontEndState::FrontEndState(const Ref<NavState>& parent, const Ref<Container>& services)
    : LoadingState(parent, {}, {}, services),
      MetaGameState(services->Has<IMetaGameStateFactory>()
                        ? services->Resolve<IMetaGameStateFactory>()->Create(RefTo(this))
                        : nullptr),
      _loginFlow(services->Resolve<LoginFlow>()) {
    _updateWithChild = true;
    if (MetaGameState) AddTransition("enter_metagame", MetaGameState);
}

void FrontEndState::Load() {
    const WeakRef<FrontEndState> self = WeakTo(this); // weak, because the login flow may outlive this state
    const auto ask = [self](Text title, Text message, bool mayRetry) {
        const Ref<FrontEndState> state = self.Lock();
        return state ? state->PromptUser(std::move(title), std::move(message), mayRetry) : CompletedTask(false);
    };
    ProgressController& progress = *_loginFlow->Progress;
    progress.SetShouldRetry([ask](Text title, Text message) { return ask(title, message, true); });
    progress.SetConfirmExit([ask](Text title, Text message) -> Task<> { return ask(title, message, false); });
    progress.SetExit(
        [services = WeakRef<Container>(Services())] { services.Lock()->Resolve<GameClientServices>()->Quit(); });
    progress.SetLoadingScreen(WeakTo<Dataflow::ILoadingScreenManager>(&UI()));
    DeferredClient::ForgetTask(AttemptLogin());
}

Task<> FrontEndState::AttemptLogin() {
    for (;;) {
        const Task<> login = _loginFlow->RunAsync();
        co_await login.End();
        if (login.HasSucceeded()) break;
        if (!co_await HandleFailure(login.Failure())) co_return;
    }
    FinishLoading();
    if (MetaGameState) DoTransition("enter_metagame");
}

// Waits until the message box of an earlier failure is closed. Otherwise, the new failure wouldn't be shown, and the
// login would wait forever for the player's answer.
Task<bool> FrontEndState::HandleFailure(std::exception_ptr failure) {
    const auto exceptions = Services()->Resolve<ExceptionManager>();
    co_await exceptions->WaitUntilNotShowing();
    if (MessageOf(failure) == "UnsupportedClient") {
        HandleUnsupportedClient(failure);
        co_return false;
    }
    const std::string error = TextOf(BuiltInLocStrings::ERROR);
    if (IsCausedBy<BannedUserException>(failure)) {
        exceptions->HandleException(failure, ExceptionPresentation::ForceExit,
                                    {.Title = error, .Message = TextOf(BuiltInLocStrings::BANNED_USER)});
        co_return false;
    }
    if (IsCausedBy<QzAuthServerConnectionException>(failure)) { // the player signs in again after the restart
        exceptions->HandleException(failure, ExceptionPresentation::ForceReset,
                                    {.Title = error, .Message = TextOf(BuiltInLocStrings::FAILED_TO_AUTH_AT_SERVER)});
        co_return false;
    }
    const TaskCompletionSource<bool> answer;
    exceptions->HandleException(failure, ExceptionPresentation::RetryOrExit,
                                {.FallbackMessage = TextOf(BuiltInLocStrings::FAILED_TO_CONNECT),
                                 .Retry = [answer] { answer.TrySetResult(true); }});
    co_return co_await answer.GetTask();
}

void FrontEndState::HandleUnsupportedClient(const std::exception_ptr& failure) {
    if (ILoadingScreen* screen = LoadingScreen()) return screen->ShowUnsupportedClientPopup();
    Services()->Resolve<ExceptionManager>()->HandleException(
        failure, ExceptionPresentation::ForceExit,
        {.Title = TextOf(BuiltInLocStrings::ERROR), .Message = TextOf(BuiltInLocStrings::UNSUPPORTED_CLIENT)});
}

// If several login steps fail at the same time, their message boxes are shown one after the other. Once the player has
// chosen to exit, no further message boxes are shown.
Task<bool> FrontEndState::PromptUser(Text title, Text message, bool mayRetry) {
    while (_prompt) {
        const Task<bool> before = _prompt->GetTask();
        if (!co_await before) co_return false;
    }
    const TaskCompletionSource<bool> answer;
    _prompt = answer;
    const auto button = [&](const Ref<LocalizedString>& label, std::function<void()> then) {
        return Box{.ButtonText = TextOf(label),
                   .ButtonCallback = std::move(then),
                   .ButtonTransition = Box::Transition::CloseWithoutAnyAction};
    };
    std::vector<Box> buttons;
    if (mayRetry)
        buttons.push_back(button(BuiltInLocStrings::RETRY, [this, answer] {
            _prompt.reset(); // reset first, so that the next prompt can open
            answer.TrySetResult(true);
        }));
    buttons.push_back(button(BuiltInLocStrings::EXIT, [this, answer, services = Services()] {
        _prompt.reset();
        answer.TrySetResult(false);
        services->Resolve<GameClientServices>()->Quit();
    }));
    buttons.front().IsPressedByBack = true; // otherwise, "back" would close the box, and the login would wait forever
    UI().StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, title, message, false,
                                                      StackInsertPosition::Active, std::move(buttons));
    co_return co_await answer.GetTask();
}

} // namespace Brackwen::Client
