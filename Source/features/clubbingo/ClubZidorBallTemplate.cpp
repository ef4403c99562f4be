#include "core/injection/Container.h"
#include "features/clubbingo/ClubZidorDialog.h"
#include "screens/ui/ElementHelpers.h"
#include "screens/ui/effects/LootVomitData.h"

namespace Brackwen::Client {

void ClubZidorBallTemplate::Describe(DescriptionOf<ClubZidorBallTemplate>& type) {
    using Self = ClubZidorBallTemplate;
    type.Base<BallTemplate>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, BallExplodeVFXTemplate_B, BallExplodeVFXTemplate_I, BallExplodeVFXTemplate_N,
            BallExplodeVFXTemplate_G, BallExplodeVFXTemplate_O)
    type.Injects(&Self::_actionRegistry, &Self::_ui);
}

void ClubZidorBallTemplate::Created() {
    using Self = ClubZidorBallTemplate;
    _actions.On(_actionRegistry, "club_zidor_grow_in_clubmate_ball", this, [](Self& self, int32_t index) {
        if (index == self._ballIndex) self.SetAnimationTrigger("GrowIn");
    });
    _actions.On(_actionRegistry, "club_zidor_explode_unused_clubmate_ball", this, [](Self& self, int32_t index) {
        if (index == self._ballIndex) self.Explode();
    });
    _actions.On(_actionRegistry, "club_zidor_emit_clubmate_called_ball_doober", this, &Self::EmitDoober);
}

void ClubZidorBallTemplate::SetData(const BallTemplateData& ball) {
    BallTemplate::SetData(ball);
    _ballIndex = ball.BallIndex;
    _ballSpriteId = ball.BallIcon;
    _ballExplodeVFX = nullptr;
    using Self = ClubZidorBallTemplate;
    static constexpr std::pair<const char*, Ref<SceneObject> Self::*> cByColumn[] = {
        {"B", &Self::BallExplodeVFXTemplate_B},
        {"I", &Self::BallExplodeVFXTemplate_I},
        {"N", &Self::BallExplodeVFXTemplate_N},
        {"G", &Self::BallExplodeVFXTemplate_G},
        {"O", &Self::BallExplodeVFXTemplate_O}};
    for (const auto& [letter, effect] : cByColumn)
        if (ball.ColumnLetter == letter) _ballExplodeVFX = this->*effect;
}

void ClubZidorBallTemplate::SetAnimationTrigger(const char* trigger) {
    if (auto* animator = Owner().Get<Animator>()) animator->SetTrigger(trigger);
}

void ClubZidorBallTemplate::EmitDoober(const ClubZidorEmitBallDooberParam& doober) {
    if (doober.BallIndex != _ballIndex || !doober.VomitData) return;
    UI::GuiHelper::ActivateIf(VisibilityRoot.Get(), false);
    doober.VomitData->UICamera = _ui.Lock()->UICamera;
    doober.VomitData->OriginScreenPosition = ScreenPointOf(Owner(), doober.VomitData->UICamera.Get());
    doober.VomitData->SpriteId = _ballSpriteId;
    _actionRegistry->TriggerAction("loot_vomit", doober.VomitData);
}

void ClubZidorBallTemplate::Explode() {
    static constexpr float cSeconds = 3;
    SetAnimationTrigger("Explode");
    UI::GuiHelper::ActivateIf(VisibilityRoot.Get(), false);
    if (!_ballExplodeVFX) return;
    const Ref<SceneObject> effect = _ballExplodeVFX->Instantiate(&Owner());
    GetWorld().Animations.CallLater(effect.Get(), cSeconds,
                                    [effect = effect.Get()] { effect->GetWorld()->Destroy(*effect); });
}

} // namespace Brackwen::Client
