#include "features/feedback/FeedbackDialog.h"

#include "engine/ui/DescribeComponent.h"
#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"
#include "screens/assets/helpers/Timelines.h"

namespace Brackwen::Client {

QZ_COMPONENT(FeedbackDialog, ActionDialog, _introDirector, _loopDirector, _selectStarDirector)

void FeedbackDialog::Show() {
    _introDirector->Stopped.Add({this, &FeedbackDialog::OnIntroStopped});
    _actions.On(_uiActionReg, "rate_us_stars_selection", this, &FeedbackDialog::OnStars);
    ActionDialog::Show();
}

void FeedbackDialog::ReleaseAll() {
    _actions.UnsubscribeAll();
    ActionDialog::ReleaseAll();
}

void FeedbackDialog::OnIntroStopped(const Ref<Engine::TimelinePlayer>&) {
    if (_isWaiting) _loopDirector->Play();
}

void FeedbackDialog::OnStars(const DataKey& stars) {
    _isWaiting = false;
    for (const Handle<Engine::TimelinePlayer>& player : {_introDirector, _loopDirector, _selectStarDirector})
        player->Stop();
    const int32_t count = TryParse<int32_t>(stars.ToString()).value_or(0);
    PlayGroup(*_selectStarDirector, Format("{0}Star{1}", count, count >= 2 ? "s" : ""));
}

} // namespace Brackwen::Client
