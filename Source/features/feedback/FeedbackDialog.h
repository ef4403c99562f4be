#pragma once
// The dialog in which players rate the game with stars. The stars appear one after another, move a little while they
// wait, and leap when a number of them is chosen.
//
//     {"type": "FeedbackDialog", …, "_introDirector": "Card/Rate:TimelinePlayer", "_loopDirector": …, "_selectStarDirector": …}
//
// The last of these timelines has a group for each number of stars: "1Star", "2Stars" …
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

    bool _isWaiting = true; // whether the player still has to give a rating
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
