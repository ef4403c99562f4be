#include "client/boot/SessionRestartListener.h"

#include "client/boot/Main.h"
#include "content/compiler/InterpolatedLocString.h"
#include "core/logging/QzLogger.h"
#include "features/prebingo/rolls/PrebingoPowerupRollsDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/root/UIManager.h"
#include "screens/ui/root/ZidorRoundEvents.h"
#include "session/rounds/IZidorGameService.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

void SessionRestartListener::Initialize() {
    const auto& presentation = Sim::ClientEventDomains::Presentation();
    _subscriber.SubscribeGlobal(presentation, {this, &SessionRestartListener::OnResetRequestEvent});
    _subscriber.SubscribeGlobal(presentation, [this](const ZidorSimInitialized&) { _isInRound = true; });
    _subscriber.SubscribeGlobal(presentation, [this](const FailToStartZidor&) { OnRoundOver(); });
    _actions.On(_services.Lock()->Resolve<UIActionRegistry>(), "leaving_zidor_room", this,
                &SessionRestartListener::OnRoundOver);
}

void SessionRestartListener::Shutdown(bool) {
    _subscriber.UnsubscribeAll();
    _actions.UnsubscribeAll();
    _resetState = ResetState::Normal;
}

void SessionRestartListener::OnRoundOver() {
    _isInRound = false;
    TryNotifyAndReset();
}

// Shows the message box again if it closed because the player opened another page. The server may reject all further
// commands.
void SessionRestartListener::OnResetRequestEvent(const SessionResetRequestEvent&) {
    const Ref<Container> services = _services.Lock();
    const bool isClosed =
        _resetState == ResetState::Notified &&
        !services->Resolve<BrackwenStackPanelManager>()->HasAnyActivePanelAtLayers({{UILayerId::GlobalPopupLayer}});
    if (_resetState != ResetState::Normal && !isClosed) return;
    _resetState = ResetState::Requested;
    DeferredClient::ForgetTask(NotifyUnlessInRound());
}

// Waits until the powerup animation that follows "Play" has finished, because the player can still leave during the
// animation.
Task<> SessionRestartListener::NotifyUnlessInRound() {
    const Ref<Container> services = _services.Lock();
    const auto rolls = services->Resolve<IDataProvidingService>()->GetDataProvider<PrebingoPowerupRollsDataProvider>();
    while (rolls && rolls->OwningService() && rolls->IsGoingToGame->Value()) co_await Yield();
    if (!_isInRound && !services->Resolve<UIManager>()->IsLoadingZidorGame()) TryNotifyAndReset();
}

void SessionRestartListener::TryNotifyAndReset() {
    if (_resetState != ResetState::Requested) return;
    _resetState = ResetState::Notified;
    const Ref<Container> services = _services.Lock();
    const auto content = services->Resolve<IProtoResolver>();
    const std::string message = TextIn(*content, Strings::SessionRestartRequestedBody);
    QzLogger::LogDebug("SessionRestartListener", "Show GenericMessageBox to restart. Message: {0}", message);
    const auto restart = [main = WeakRef<Main>(services->Resolve<Main>())] {
        if (const Ref<Main> running = main.Lock()) running->RestartApp();
    };
    const auto panels = services->Resolve<BrackwenStackPanelManager>();
    panels->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer,
                                      TextIn(*content, Strings::SessionRestartRequestedTitle), message, false,
                                      StackInsertPosition::Active,
                                      {{.ButtonText = TextOf(BuiltInLocStrings::RESTART),
                                        .ButtonCallback = restart,
                                        .IsDefaultAction = true,
                                        .IsPressedByBack = true}});
}

} // namespace Brackwen::Client
