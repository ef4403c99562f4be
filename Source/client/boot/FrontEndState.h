#pragma once
// Signs the player in while the loading screen is visible, and then opens the lobby. If the login fails, the player can
// retry or exit.
//
// The IMetaGameStateFactory in the container creates the lobby. Without a factory, the loading screen stays open.
//
//     class LobbyFactory final : public Object, public IMetaGameStateFactory {
//         Ref<NavState> Create(const Ref<FrontEndState>& parent) override { return New<MetaGameState>(parent, …); }
//     };
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/navigation/LoadingState.h"
#include "session/LoginFlow.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

class FrontEndState;

class IMetaGameStateFactory {
public:
    virtual ~IMetaGameStateFactory() = default;
    virtual Ref<NavState> Create(const Ref<FrontEndState>& parent) = 0;
};

class FrontEndState final : public LoadingState {
public:
    FrontEndState(const Ref<NavState>& parent, const Ref<Container>& services);

    const Ref<NavState> MetaGameState; // the lobby; null without an IMetaGameStateFactory

    int32_t NumberOfLoadSteps() const override { return _loginFlow->TotalNumberOfTasks(); }
    int32_t NumberOfCompletedLoadSteps() const override { return _loginFlow->NumberOfCompletedTasks(); }

protected:
    void Load() override;

private:
    Task<> AttemptLogin();
    Task<bool> HandleFailure(std::exception_ptr failure); // returns whether to retry
    void HandleUnsupportedClient(const std::exception_ptr& failure);

    using Text = ProgressController::Text;
    Task<bool> PromptUser(Text title, Text message, bool mayRetry);

    const Ref<LoginFlow> _loginFlow;
    std::optional<TaskCompletionSource<bool>> _prompt; // the player's answer to the open message box
};

} // namespace Brackwen::Client
