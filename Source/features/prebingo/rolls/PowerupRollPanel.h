#pragma once
// The screen in which the player rolls powerups. It plays animations that celebrate fair and strong bundles.
//
//     {"type": "PowerupRollPanel", "_fairRatingDirector": "Fair:TimelinePlayer", "_strongRatingDirector": "Strong:…",
//      "_strengthCelebrationElements": ["Fair", "Strong"]}
#include "engine/animation/TimelinePlayer.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Sim::Proto {
class PowerupScoreRating;
}
namespace Brackwen::Client {

class ToasterManager;

class PowerupRollPanel final : public BrackwenStackedPanel {
public:
    static constexpr const char* CANCEL_CLOSE = "cancel_close"; // parameter of "close_powerup_roll" if no round follows

    static void Describe(DescriptionOf<PowerupRollPanel>& type);

    Handle<TimelinePlayer> _fairRatingDirector, _strongRatingDirector;
    std::vector<Handle<SceneObject>> _strengthCelebrationElements; // hidden between celebrations

    void Created() override;
    void Show() override;
    void Hide() override;
    // Returns the name stored in a string, in a DataKey, or in the first element of ActionParams.
    static std::string GetActionName(const Value& param);

protected:
    void ReleaseAll() override;

private:
    void OnStrengthMeterCelebration(const Ref<PowerupScoreRating>& rating);
    void ResetPowerupCelebrationAnimations();
    void ClosePowerupRoll(const Value& why);

    Ref<DeferredClient::CommandDispatcher> _commandDispatcher;
    Ref<ToasterManager> _toasters;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
