#pragma once
// Small components for the rooms and related screens. Each is controlled by UI actions or by its own animation.
#include "content/IProtoResolver.h"
#include "core/events/Subscriber.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/ui/LineRendererPath.h"
#include "screens/characters/IBowstring.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/root/ZidorRoundEvents.h"
#include "screens/ui/widgets/Placing.h"

namespace Brackwen::Client {

class QzAudioManager;

// Reports when the jackpot's banner has disappeared, because the celebration of a bingo may be waiting for it. The
// banner's animation calls "OnJackpotFlyOffAnimationComplete".
class JackpotFlyOffController final : public Component {
public:
    static void Describe(DescriptionOf<JackpotFlyOffController>& type);
    void OnJackpotFlyOffAnimationComplete();

private:
    Ref<UIActionRegistry> _actionRegistry;
};

// The firecrackers in a room. They appear before the round, sparkle when few bingos are left, and explode when the
// leaderboard closes.
class VuzeDodaruzAnimationController final : public Component {
public:
    static void Describe(DescriptionOf<VuzeDodaruzAnimationController>& type);
    Handle<TimelinePlayer> fireCrackerAppearDirector, sparkleTurnOnDirector, explosionDirector, lanternIdleDirector;

    void Start() override;
    void Destroyed() override;

private:
    void OnAppear();
    void OnRoundEnd() { SparkleIfFewBingosLeft(0); }
    void OnRemaining(int32_t bingos);
    void OnExplode();
    void OnClose();
    void OnRoundStart(const ZidorRoundStartEvent&) { _zidorMatchIsStarted = true; }
    void SparkleIfFewBingosLeft(int32_t bingosLeft);

    Ref<UIActionRegistry> _actionRegistry;
    Ref<IProtoResolver> _protoResolver;
    Ref<QzAudioManager> _audio;
    Subscriber _subscriber;
    bool _zidorMatchIsStarted = false, _isPlayingSparklesAnimation = false;
    uint32_t _audioId = 0;
    ActionSubscriber _actions;
};

// Enlarges the display of the bet when the player raises the bet.
class BetBarModifierController final : public Component {
public:
    static constexpr float SCALE_AMOUNT = 0.1f, SCALE_SPEED = 0.3f;

    static void Describe(DescriptionOf<BetBarModifierController>& type);
    Handle<SceneObject> _scaleRoot;
    Handle<SceneObject> _burstFX; // plays each time the bet is raised

    void Start() override;
    void CancelTextScaleTween() { GetWorld().Animations.Stop(_scaling); }

private:
    void OnUpdate(int32_t param);

    Ref<UIActionRegistry> _actionRegistry;
    TweenId _scaling;
    int32_t _previousBetLevel = 0;
    ActionSubscriber _actions;
};

// An item in the list of active boosts.
class ZidorRoomGlobalPowerupsItem final : public FlexibleGridItem {
public:
    static void Describe(DescriptionOf<ZidorRoomGlobalPowerupsItem>& type);
    Vec2 GetSize() const override { return Owner().Place.size; }
};

// The string of a bow. It is straight until a character's hand pulls it.
class BowstringController final : public Component, public IBowstring {
public:
    static void Describe(DescriptionOf<BowstringController>& type);
    Handle<LineRendererPath> lineRenderer; // draws the string through three points
    Handle<SceneObject> startPoint, endPoint, attach;

    void GrabBowstring(SceneObject* hand) override {
        attach = hand;
        LateUpdate();
    }
    void ReleaseBowstring() override {
        attach = {};
        LateUpdate();
    }
    void LateUpdate() override;
};

} // namespace Brackwen::Client
