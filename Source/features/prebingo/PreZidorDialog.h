#pragma once
// The screen with the cards and the bet. PreZidorDataProvider supplies the data, and this class animates changes of the
// bet.
//
//     {"type": "PreZidorDialog", "_gift": {"Player": "Gift:TimelinePlayer", "Increase": ["PreZidor/Gift1", …], …}}
//
// The timelines that celebrate a new star call ShowBetUnlock, then RankUpSequenceFinish.
#include "engine/animation/TimelinePlayer.h"
#include "features/prebingo/PrebingoPanel.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/ISequencer.h"

namespace Brackwen::Client {

class IZidorChoices;
class PreZidorDataProvider;
class TemporaryDataStoreService;

// Animations of an object that grows with the bet. The first timeline in each list plays between the two lowest bets,
// and so on. If there are more bets than timelines, the highest bets share the last timeline.
struct BetAnimations {
    static void Describe(DescriptionOf<BetAnimations>& type);
    void Play(const std::vector<Ref<Timeline>>& steps, int32_t index) const;

    Handle<TimelinePlayer> Player;
    std::vector<Ref<Timeline>> Increase, Decrease;
};

class PreZidorDialog final : public PrebingoPanel {
public:
    static void Describe(DescriptionOf<PreZidorDialog>& type);

    BetAnimations _gift, _jackpot;
    Handle<TimelinePlayer> _jackpotVisibility; // plays _showJackpot and _hideJackpot
    Ref<Timeline> _showJackpot, _hideJackpot;
    Handle<SceneObject> _chipExplosion; // an animation that restarts each time the object is activated
    Handle<TimelinePlayer> _rankUp, _betLevelUnlock;
    Handle<SceneObject> _cameraShakeRoot;
    float _cameraShakeDuration = 0.9f;
    float _cameraShakeAmount = 2;

    void Show() override;

    // Called by timelines.
    void RankUpSequenceFinish();
    void ShowBetUnlock();
    void PlayIncreaseAnimation(int32_t index) { _gift.Play(_gift.Increase, index); }
    void PlayDecreaseAnimation(int32_t index) { _gift.Play(_gift.Decrease, index); }

private:
    int32_t RoundelLayer() const override { return 35; }
    void Listen() override;
    void OnShowComplete() override;

    void RankUpSequence();
    void OnBetLevelChanged();
    void AnimateBet(bool isHigher);
    void AnimateJackpot(bool isHigher, int32_t index);
    Task<> UnlockBetLevel();
    Task<> CheckPreviousBet();

    Ref<PreZidorDataProvider> _data;
    int32_t _prevBetLevel = 0;
    bool _jackpotHidden = false;

    Ref<DeferredClient::ISequencer> _sequencer;
    Ref<TemporaryDataStoreService> _store;
    Ref<IZidorChoices> _choices; // may be null
};

} // namespace Brackwen::Client
