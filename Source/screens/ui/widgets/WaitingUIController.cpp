#include "screens/ui/widgets/WaitingUIController.h"

#include "core/injection/Container.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

static const std::string cAction = "countdown_update_value";

void WaitingUIController::Describe(DescriptionOf<WaitingUIController>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("countdownASecondDirector", &WaitingUIController::countdownASecondDirector);
    type.Injects(&WaitingUIController::_actionRegistry);
}

void WaitingUIController::Start() {
    _actions.On(_actionRegistry, cAction, this, &WaitingUIController::PlayTimelineCountdownASecond);
    if (countdownASecondDirector) countdownASecondDirector->Stopped.Add({this, &WaitingUIController::OnStopped});
}

void WaitingUIController::PlayTimelineCountdownASecond() {
    if (!countdownASecondDirector) return;
    countdownASecondDirector->Owner().SetActive(true);
    countdownASecondDirector->SetTime(0); // the previous second's animation may not have finished
    countdownASecondDirector->Play();
}

} // namespace Brackwen::Client
