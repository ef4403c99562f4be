#pragma once
// The called balls in a row, the newest in front: each new one drops in there and pushes the others on.
//
//     {"type": "BallTemplateManager", "_parentTransform": "Balls", "_ballCount": 6, "_slideTime": 0.2,
//      "_newestScale": 1.3, "_horizontalBallSpacing": 96, "_dropAmount": 120, "_defaultTemplate": "Rooms/Ball"}
//
// It listens to "zidor_add_ball_start" and "zidor_add_ball_done", and answers with "zidor_add_ball_animation_complete".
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

    Ref<SceneObject> _defaultTemplate; // if the room doesn't have its own
    Handle<SceneObject> _parentTransform;
    int32_t _ballCount = 7;
    float _slideTime = 0.2f;
    float _newestScale = 1; // the scale of the ball in front, until the next one takes its place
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
    void FinishSlide(); // also drops the new ball
    void MoveTo(float x, BallTemplate& ball) const;
    void Drop(const BallTemplateData& ball);

    Ref<IAssetLoader> _assetLoader;
    Ref<UIActionRegistry> _actionRegistry;
    Ref<ISimulationProvider<Sim::ZidorSim>> _zidorSimProvider;
    Subscriber _subscriber;
    std::vector<Handle<BallTemplate>> _balls;
    size_t _next = 0; // index of the oldest ball, which shows the next number
    TweenId _slide;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
