#include "features/room/hud/BallTray.h"

#include "engine/ui/DescribeComponent.h"
#include "game/EventDomains.h"
#include "game/zidor/round/RoundEvents.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/ui/ElementHelpers.h"

namespace Brackwen::Client {

QZ_COMPONENT(BallTemplate, Component, ColumnLabel, NumberLabel, BallColorIcon, VisibilityRoot, PowerballGlow)

QZ_ENUMERATION(ZidorGameType, StandardMultiplayer, ClubZidor)

void BallTemplateManager::Describe(DescriptionOf<BallTemplateManager>& type) {
    using Self = BallTemplateManager;
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_defaultTemplate", &Self::_defaultTemplate);
    type.Field("_parentTransform", &Self::_parentTransform);
    type.Field("_ballCount", &Self::_ballCount);
    type.Field("_slideTime", &Self::_slideTime);
    type.Field("_newestScale", &Self::_newestScale);
    type.Field("_horizontalBallSpacing", &Self::_horizontalBallSpacing);
    type.Field("_dropAmount", &Self::_dropAmount);
    type.Field("GameType", &Self::GameType);
    type.Injects(&Self::_assetLoader, &Self::_actionRegistry, &Self::_zidorSimProvider);
}

void BallTemplate::SetData(const BallTemplateData& ball) {
    UI::GuiHelper::SetText(ColumnLabel.Get(), ball.ColumnLetter);
    UI::GuiHelper::SetText(NumberLabel.Get(), std::to_string(ball.NumberValue));
    if (ColumnLabel && !ball.ColumnFontMaterial.empty()) ColumnLabel->_font = ball.ColumnFontMaterial;
    if (NumberLabel && !ball.NumberFontMaterial.empty()) NumberLabel->_font = ball.NumberFontMaterial;
    if (BallColorIcon && ball.Visible()) BallColorIcon->_picture = ball.BallIcon;
    UI::GuiHelper::ActivateIf(PowerballGlow.Get(), ball.IsPowerball);
    UI::GuiHelper::ActivateIf(VisibilityRoot.Get(), ball.Visible());
}

void BallTemplateManager::Start() {
    MakeBalls();
    using Self = BallTemplateManager;
    _actions.On(_actionRegistry, this,
                {{"zidor_add_ball_start", &Self::OnBallStart},
                 {"zidor_add_ball_done", &Self::OnBallDone},
                 {"show_club_zidor", &Self::OnShowClubZidor}});
    _subscriber.SubscribeGlobal(Sim::SimEventDomains::ZidorSim(), {this, &Self::OnRoundStartTime});
}

void BallTemplateManager::Destroyed() {
    _subscriber.UnsubscribeAll();
    _actions.UnsubscribeAll();
}

void BallTemplateManager::MakeBalls() {
    const auto sim = _zidorSimProvider->Sim();
    const auto elements = sim ? sim->RoomSim()->Proto()->ZidorRoomElements : nullptr;
    Ref<SceneObject> model;
    if (elements && !elements->ZidorBallTemplate.empty())
        model = _assetLoader->Load<SceneObject>(elements->ZidorBallTemplate);
    if (!model) model = _defaultTemplate;
    for (int32_t i = 0; i < _ballCount; ++i) {
        const Ref<SceneObject> object = model->Instantiate(_parentTransform.Get());
        object->Place.position = {static_cast<float>(i * _horizontalBallSpacing), 0};
        _balls.emplace_back(object->Get<BallTemplate>());
    }
    Reset();
}

void BallTemplateManager::Reset() {
    GetWorld().Animations.Stop(_slide);
    _next = 0;
    for (const auto& ball : _balls) ball->SetData({.NumberValue = 1, .GameType = GameType});
}

void BallTemplateManager::OnBallStart(const BallTemplateData& param) {
    if (param.GameType != GameType) return;
    FinishSlide();
    std::vector<float> from;
    for (const auto& ball : _balls) from.push_back(ball->Owner().Place.position.x);
    _slide = GetWorld().Animations.Start({.target = this,
                                          .seconds = _slideTime,
                                          .step =
                                              [this, from](float t) {
                                                  for (size_t i = 0; i < _balls.size(); ++i)
                                                      MoveTo(from[i] + static_cast<float>(_horizontalBallSpacing) * t,
                                                             *_balls[i]);
                                              },
                                          .done = [this, ball = param] { Drop(ball); }});
}

void BallTemplateManager::FinishSlide() { GetWorld().Animations.Complete(_slide); }

void BallTemplateManager::MoveTo(float x, BallTemplate& ball) const {
    const float fromFront = std::min(1.0f, x / static_cast<float>(_horizontalBallSpacing));
    const float scale = std::lerp(_newestScale, 1.0f, fromFront);
    ball.Owner().Place.position.x = x;
    ball.Owner().Place.scale = {scale, scale};
}

void BallTemplateManager::Drop(const BallTemplateData& ball) {
    BallTemplate& dropped = *_balls[_next];
    _next = (_next + 1) % _balls.size();
    dropped.SetData(ball);
    dropped.Owner().Place.position.y = static_cast<float>(_dropAmount);
    MoveTo(0, dropped);
    dropped.Owner().SetParent(dropped.Owner().Parent()); // moves the ball in front of the others
    if (auto* animator = dropped.Owner().Get<Animator>()) animator->SetTrigger("Balldrop");
    _actionRegistry->TryTriggerAction("zidor_add_ball_animation_complete", ball);
}

} // namespace Brackwen::Client
