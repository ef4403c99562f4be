#include "features/prebingo/rolls/PowerupRollPanel.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "features/prebingo/rolls/PrebingoPowerupRollsDataProvider.h"
#include "game/powerups/PowerupBundles.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/toasts/ToasterManager.h"

namespace Brackwen::Client {

using Sim::Proto::eScoreRatingLevel;

void PowerupRollPanel::Describe(DescriptionOf<PowerupRollPanel>& type) {
    using Self = PowerupRollPanel;
    type.Base<BrackwenStackedPanel>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _fairRatingDirector, _strongRatingDirector, _strengthCelebrationElements)
    type.Injects(&Self::_commandDispatcher, &Self::_toasters);
}

// Sets a fixed name, because rooms have their own templates for this screen but other code finds it by name.
void PowerupRollPanel::Created() {
    Owner().Name = "PowerupRollPanel";
    BrackwenStackedPanel::Created();
}

void PowerupRollPanel::Show() {
    BrackwenStackedPanel::Show();
    _toasters->PauseToasters(RefTo(this));
    _actions.On(_uiActionReg, this,
                {{"powerup_strength_meter_celebration", &PowerupRollPanel::OnStrengthMeterCelebration},
                 {"reset_powerup_celebration_animations", &PowerupRollPanel::ResetPowerupCelebrationAnimations},
                 {"close_powerup_roll", &PowerupRollPanel::ClosePowerupRoll}});
}

// Called when the screen closes or when another dialog replaces it.
void PowerupRollPanel::Hide() {
    if (const auto rolls = GetDataProvider<PrebingoPowerupRollsDataProvider>()) rolls->OnHide();
    BrackwenStackedPanel::Hide();
}

void PowerupRollPanel::ReleaseAll() {
    if (_toasters) _toasters->ResumeToasters(RefTo(this));
    _actions.UnsubscribeAll();
    BrackwenStackedPanel::ReleaseAll();
}

std::string PowerupRollPanel::GetActionName(const Value& param) {
    if (param.Is<std::string>()) return param.As<std::string>();
    if (param.Is<DataKey>()) return param.As<DataKey>().ToString();
    if (!param.Is<ActionParams>() || param.As<ActionParams>().empty()) return "";
    return GetActionName(param.As<ActionParams>().front());
}

void PowerupRollPanel::ResetPowerupCelebrationAnimations() {
    for (const auto* director : {&_fairRatingDirector, &_strongRatingDirector})
        if (*director) (*director)->Stop();
    for (const Handle<SceneObject>& element : _strengthCelebrationElements)
        if (element) element->SetActive(false);
}

void PowerupRollPanel::OnStrengthMeterCelebration(const Ref<PowerupScoreRating>& rating) {
    ResetPowerupCelebrationAnimations();
    const eScoreRatingLevel level = rating->RatingLevel;
    const auto& director = level == eScoreRatingLevel::Strong ? _strongRatingDirector : _fairRatingDirector;
    if (level == eScoreRatingLevel::Weak) return;
    if (level == eScoreRatingLevel::Strong) _audio->PostEvent("Play_ui_loot_vomit_level_01");
    if (!director) return;
    director->Owner().SetActive(true);
    director->Play();
}

void PowerupRollPanel::ClosePowerupRoll(const Value& why) {
    const auto dispatcher = _commandDispatcher; // the next line may destroy this panel
    CloseWithoutAction();
    if (GetActionName(why) == CANCEL_CLOSE)
        DeferredClient::ForgetTask(dispatcher->DispatchAsync(New<PlayerClosedPowerupRollCmd>()));
}

} // namespace Brackwen::Client
