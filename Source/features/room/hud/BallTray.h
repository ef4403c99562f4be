#pragma once
// Displays the called balls in a row. Each new ball drops in at the front, after the others have moved back.
//
//     {"type": "BallTemplateManager", "_parentTransform": "Balls", "_ballCount": 6, "_slideTime": 0.2,
//      "_newestScale": 1.3, "_horizontalBallSpacing": 96, "_dropAmount": 120, "_defaultTemplate": "Rooms/Ball"}
//
// BallTemplateManager handles the UI actions "zidor_add_ball_start" and "zidor_add_ball_done", and triggers
// "zidor_add_ball_animation_complete" when the new ball drops.
#include "core/events/Subscriber.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "features/room/BallTemplateData.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/EngineNames.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "simulation/ISimulationProvider.h"

namespace Vintrel::Sim::ZidorSim {
struct RoundStartTimeEvent;
}

namespace Brackwen::Client {

class IAssetLoader;

class BallTemplate : public Component {
public:
    static void Describe(DescriptionOf<BallTemplate>& type);

    Handle<Label> ColumnLabel, NumberLabel;
    Handle<Image> BallColorIcon;
    Handle<SceneObject> VisibilityRoot, PowerballGlow;

    virtual void SetData(const BallTemplateData& ball);
};

class BallTemplateManager final : public Component {
public:
    static void Describe(DescriptionOf<BallTemplateManager>& type);

    Ref<SceneObject> _defaultTemplate; // used if the room has no ball template of its own
    Handle<SceneObject> _parentTransform;
    int32_t _ballCount = 7;
    float _slideTime = 0.2f;
    float _newestScale = 1; // the scale of the ball at the front; the other balls have a scale of 1
    int32_t _horizontalBallSpacing = 100, _dropAmount = 100;
    ZidorGameType GameType = ZidorGameType::StandardMultiplayer;

    void Start() override;
    void Destroyed() override;

private:
    void MakeBalls();
    void OnBallStart(const BallTemplateData& param);
    void OnBallDone() { FinishSlide(); }
    void OnShowClubZidor() { Reset(); }
    void OnRoundStartTime(const Vintrel::Sim::ZidorSim::RoundStartTimeEvent&) { Reset(); }
    void Reset();
    void FinishSlide(); // ends the slide immediately and drops the new ball
    void MoveTo(float x, BallTemplate& ball) const;
    void Drop(const BallTemplateData& ball);

    Ref<IAssetLoader> _assetLoader;
    Ref<UIActionRegistry> _actionRegistry;
    Ref<ISimulationProvider<Sim::ZidorSim>> _zidorSimProvider;
    Subscriber _subscriber;
    std::vector<Handle<BallTemplate>> _balls;
    size_t _next = 0; // index of the oldest ball, which is reused for the next number
    TweenId _slide;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
