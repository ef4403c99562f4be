#pragma once
// The dialog in which players rate the game with stars. Separate timelines animate the stars when the dialog opens,
// while the player hasn't chosen a rating, and when the player chooses one.
//
//     {"type": "FeedbackDialog", …, "_introDirector": "Card/Rate:TimelinePlayer", "_loopDirector": …, "_selectStarDirector": …}
//
// The timeline of "_selectStarDirector" has a group for each rating: "1Star", "2Stars" …
#include "engine/animation/TimelinePlayer.h"
#include "features/ActionDialog.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class FeedbackDialog final : public ActionDialog {
public:
    static void Describe(DescriptionOf<FeedbackDialog>& type);
    void Show() override;

    Handle<Engine::TimelinePlayer> _introDirector, _loopDirector, _selectStarDirector;

protected:
    void ReleaseAll() override;

private:
    void OnIntroStopped(const Ref<Engine::TimelinePlayer>& intro);
    void OnStars(const DataKey& stars);

    bool _isWaiting = true; // true until the player chooses a rating
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
