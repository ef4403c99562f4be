#pragma once
// A player's card in the scene of a room, with its spaces, powerups, daubs and celebrations. The card gets its model
// from the RelativeBindingContainer on the same object, and responds to UI actions.
//
//     {"type": "ZidorCard", "_animator": "Body:Animator", "_zidorSpaceParent": "Body/Spaces",
//      "_daubParent": "Body/Daubs", "_zidorSpaceTemplate": "Rooms/Space", "_daubTemplate": "Rooms/Daub",
//      "_intros": ["Rooms/Card/DropIn"], …}
//
// `_zidorSpaceParent` and `_daubParent` must have the same parent. The class is implemented in CardSpaces.cpp,
// CardPowerups.cpp, CardDaubs.cpp and CardCelebrations.cpp.
#include "core/random/LCGRandom.h"
#include "features/room/BallTemplateData.h"
#include "features/room/CardModel.h"
#include "features/room/card/ZidorDaub.h"
#include "features/room/card/ZidorPowerup.h"
#include "features/room/card/ZidorSpace.h"
#include "features/settings/IVibrator.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/round/RoundEvents.h"
#include "screens/binding/RelativeBindingContainer.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/effects/FlyoffManager.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

class QzAudioManager;
class ZidorRoomPresentation;
using Vintrel::Sim::ZidorSim::DaubedSpaceEvent;

class ZidorCard : public Component {
public:
    static void Describe(DescriptionOf<ZidorCard>& type);

    Handle<Canvas> _canvas;
    Handle<Animator> _animator; // animator of the card's body; used by intros and outros
    Handle<SceneObject> _zidorSpaceParent, _daubParent;
    Ref<SceneObject> _zidorSpaceTemplate, _daubTemplate;
    Handle<TimelinePlayer> _introDirector, _outtroDirector;
    std::vector<Ref<Timeline>> _intros, _outtros;
    Handle<TimelinePlayer> _zidorDirector, _daubPlacedDirector, _daubPowerballPlacedDirector;
    std::vector<Handle<Animator>> _columnGlints; // one for each of the room's columns, in order
    float _daubRotationRange = 5;                // maximum random tilt of a daub, in degrees
    std::string _zidorBaseAudioEvent = "Play_ambience_crowd_reaction_positive";
    std::string _powerupDaubAudioEvent = "Play_ui_daub_bonus", _misDaubAudioEvent = "Play_ui_error";
    std::string _daubPowerballAudioEvent = "Play_ui_daub_number";
    std::string _powerupDoobersStartAudioEvent = "Play_ui_xp_whoosh";

    int32_t CardIndex = 0; // the card's index in the round
    Handle<Camera> WorldCamera;
    virtual void SetupCamera(Camera* camera);

    std::optional<Vec3> ViewportPoint() const;
    bool CardIsOnScreen() const;
    size_t TotalIntroAnimations() const noexcept { return _intros.size(); }
    size_t TotalOuttroAnimations() const noexcept { return _outtros.size(); }
    void PlayIntroAnimation(size_t index); // does nothing after ForcePosition()
    void PlayOuttroAnimation(size_t index);
    void ForcePosition(); // ends an intro that is still playing

    void Signal_Vibrate(float intensity); // called by timelines; phones support only one intensity

    void SpawnBoardPowerup(const SpawnPowerupParam& spawned);
    void ActivateBoardPowerup(const ActivatePowerupParam& activated);
    void RemoveBoardPowerup(const SpawnPowerupParam& removed);

    void Start() override;

protected:
    virtual void SetUp(); // called once the card's model is known

    ZidorSpace* FindSpace(int32_t number) const; // null if the number isn't on the card
    Ref<ProtoZidorRoom> Room() const;            // null between rounds
    void PlaySound(const std::string& sound) const;
    Ref<LootVomitData> CreateBurst(const SceneObject& origin, const std::string& target, const std::string& icon,
                                   int32_t quantity, LootVomitType type, Vec2 scale = {1, 1}) const;
    bool IsCelebratingJackpot() const noexcept { return _isJackpotDue || _isJackpotShown; }

    Ref<UIActionRegistry> _actionRegistry;
    Ref<IDataProvidingService> _dataProvidingService;
    Ref<ISimulationProvider<ZidorSim>> _zidorSimProvider;
    Ref<ZidorRoomPresentation> _zidorRoomPresentation;
    Ref<CardModel> _card;

private:
    template<class T> using OnSpaces = std::unordered_map<const ZidorSpace*, Handle<T>>;
    void PlayOnBody(const Handle<TimelinePlayer>& player, const std::vector<Ref<Timeline>>& timelines, size_t index);
    void BuildSpaces();
    Routine PlaceFirstPowerups();
    void PlaceOnSpace(const ZidorSpace& space, SceneObject& object, float rotationRange);
    void ShowMessageAt(const SceneObject& origin, const std::string& message, Color color, float scale);

    // Handlers for events on the card.
    void OnHighlightSpace(const Vintrel::Sim::ZidorSim::PlayHighlightSpaceEvent& highlight);
    void OnStopHighlightSpace(const Vintrel::Sim::ZidorSim::StopHighlightSpaceEvent& highlight);
    void OnNewBall(const BallTemplateData& ball);
    void OnShowPowerupEnergy(const CardSpaceParam& charged);
    void OnFlyPowerupToSpace(const SpawnPowerupParam& flying);
    void PlaceFlyingPowerup(int32_t number); // does nothing if no powerup is flying to the space
    Routine ActivateAndDestroy(Handle<ZidorPowerup> powerup);

    void OnDaub(const DaubedSpaceEvent& daub);
    void OnMisdaub(const FailDaubParam& failed);
    Handle<ZidorDaub> GetOrCreateDaub(const ZidorSpace& space, const DaubedSpaceEvent& daub);
    Routine PlaceDaub(Handle<ZidorDaub> mark, DaubedSpaceEvent daub);
    void ShowPowerupOfDaub(const ZidorSpace& space, const DaubedSpaceEvent& daub, const Ref<ProtoPowerup>& powerup,
                           float textDelay);

    // Celebrations.
    struct Celebration {
        const char *banner, *usualTemplate, *voiceCue, *sound, *lastSound;
        bool soundIsFirst = false;      // whether `sound` is played before the voice
        bool isHeardEverywhere = false; // plays `lastSound` even if the card isn't on the screen
    };
    static const Celebration& CelebrationOf(int32_t bingos);
    void OnZidor(const ZidorCallParam& param);
    void OnJackpot(const ZidorCallParam& param);
    void OnJackpotFlyOffFinished() { _isJackpotShown = false; }
    void CelebrateSoon();
    Routine Celebrate();
    void Play(const Celebration& celebration);
    bool ShowBanner(const Celebration& celebration); // returns false if there is no banner
    bool IsBingoShownByRoom() const;                 // whether the room shows its own effect for a bingo
    void ShowLoot();
    Routine AnimateDaubs();

    Ref<QzAudioManager> _audio;
    Ref<FlyoffManager> _flyoffs;
    Ref<LootVomitProvider> _lootVomitProvider;
    Ref<IVibrator> _vibrator; // null if the device can't vibrate
    Ref<Engine::Preferences> _preferences;
    Ref<QzConfig> _config;

    std::unordered_map<int32_t, Handle<ZidorSpace>> _spaces; // by their numbers
    OnSpaces<ZidorDaub> _daubs;
    OnSpaces<ZidorPowerup> _powerups, _subSymbolPowerups;
    std::unordered_map<int32_t, SpawnPowerupParam> _flyingPowerups; // by the number of the target space
    std::optional<Placement> _restPose;
    bool _isInPlace = false; // set at the first ball; prevents further intros
    bool _isLeaving = false; // whether the card's outro has started
    LCGRandom _random{1};    // for visual effects only

    bool _isCelebrating = false, _isJackpotDue = false, _isJackpotShown = false;
    std::optional<int32_t> _bingosDue; // number of bingos on the card, if their celebration is due
    int32_t _bingos = 0;               // number of bingos on the card at the last celebration
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
