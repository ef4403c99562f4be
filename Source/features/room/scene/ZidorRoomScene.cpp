#include "features/room/scene/ZidorRoomScene.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "features/room/hud/ZidorFTUEPanel.h"
#include "game/EventDomains.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

QZ_COMPONENT(ZidorCardRootGroup, Component, _cardRoots, _width)

static constexpr float cMoveTime = 1.3f; // seconds
static constexpr TimeSpan cLongestItemEffects = TimeSpan::FromSeconds(10);
static constexpr float cShakeUnits = 100; // scene units per unit of a shake's strength

void ZidorRoomScene::Describe(DescriptionOf<ZidorRoomScene>& type) {
    using Self = ZidorRoomScene;
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_cameraRoot", &Self::_cameraRoot);
    type.Field("_waitingCameraTarget", &Self::_waitingCameraTarget);
    type.Field("_gameplayCameraTarget", &Self::_gameplayCameraTarget);
    type.Field("_mainCam", &Self::_mainCam);
    type.Field("_roundStartAudioEvent", &Self::_roundStartAudioEvent);
    type.Field("_roundEndAudioEvent", &Self::_roundEndAudioEvent);
    type.Field("_zidorCardsArrayKey", &Self::_zidorCardsArrayKey);
    type.Field("_zidorCardPageParent", &Self::_zidorCardPageParent);
    type.Field("_zidorCardRootGroups", &Self::_zidorCardRootGroups);
    type.Field("_cardPageOffset", &Self::_cardPageOffset);
    type.Field("_walletRoot", &Self::_walletRoot);
    type.Field("_backgroundRoot", &Self::_backgroundRoot);
    type.Field("_walletTemplate", &Self::_walletTemplate);
    type.Injects(&Self::_assetLoader, &Self::_dataProvidingService, &Self::_zidorSimProvider, &Self::_actionRegistry,
                 &Self::_panels)
        .InjectsIfThere(&Self::_audio);
}

void ZidorRoomScene::Start() {
    MoveCamera(*_waitingCameraTarget, 0);
    _actions.On(_actionRegistry, this,
                {{"enter_zidor_room", &ZidorRoomScene::OnEnterRoom},
                 {"hide_zidor_room_scene", &ZidorRoomScene::OnHideRoom},
                 {"zidor_set_card_page", &ZidorRoomScene::OnSetCardPage},
                 {"new_zidor_ball", &ZidorRoomScene::OnNewBall},
                 {"spawn_board_powerup", &ZidorRoomScene::OnSpawnPowerup},
                 {"active_board_powerup", &ZidorRoomScene::OnActivatePowerup},
                 {"remove_board_powerup", &ZidorRoomScene::OnRemovePowerup},
                 {"camera_shake", &ZidorRoomScene::OnCameraShake}});
    const auto& presentation = Sim::ClientEventDomains::Presentation();
    _subscriber.SubscribeGlobal(presentation, {this, &ZidorRoomScene::OnZidorSetupCard});
    _subscriber.SubscribeGlobal(presentation, {this, &ZidorRoomScene::OnZidorRoundStart});
    _subscriber.SubscribeGlobal(presentation, {this, &ZidorRoomScene::OnZidorRoundEnd});

    ShowBackground();
    OpenTutorialPanel();
    if (_walletTemplate && _walletRoot) _walletTemplate->Instantiate(_walletRoot.Get());
    // The round may have started while the scene was still loading.
    const auto provider = _dataProvidingService->GetDataProvider<ZidorRoomDataProvider>();
    if (provider && provider->StartGameplayEvent()) OnZidorRoundStart(*provider->StartGameplayEvent());
}

void ZidorRoomScene::Destroyed() {
    _subscriber.UnsubscribeAll();
    _actions.UnsubscribeAll();
    if (_ftuePanel) _ftuePanel->CloseWithoutAction();
}

// Shows the room's background, if it has one.
void ZidorRoomScene::ShowBackground() {
    const auto sim = _zidorSimProvider->Sim();
    const auto elements = sim ? sim->RoomSim()->Proto()->ZidorRoomElements : nullptr;
    if (!elements || elements->BackgroundTemplate.empty() || !_backgroundRoot) return;
    _assetLoader->Load(TypeOf<SceneObject>(), elements->BackgroundTemplate, RefTo(this),
                       [this](const Ref<Object>& model) {
                           if (const auto background = model.As<SceneObject>())
                               background->Instantiate(_backgroundRoot.Get());
                       });
}

void ZidorRoomScene::OpenTutorialPanel() {
    const auto opened = [self = Handle<ZidorRoomScene>(this)](BrackwenStackedPanel& panel) {
        auto* tutorial = dynamic_cast<ZidorFTUEPanel*>(&panel);
        if (!self || !tutorial) return;
        self->_ftuePanel = tutorial;
        tutorial->WorldCamera = self->_mainCam;
    };
    _panels->ActivatePanel("ZidorFTUEPanel", UILayerId::FTUELayer, {}, StackInsertPosition::Active, opened);
}

// If the player joins at the end of the countdown, OnZidorRoundStart() has already set up the cards.
void ZidorRoomScene::OnZidorSetupCard(const ZidorSetupCardEvent& cards) {
    if (_layout == Layout::None) SetupCards(cards.NumberOfCards, cards.CardsPerPage);
}

void ZidorRoomScene::OnZidorRoundStart(const ZidorRoundStartEvent& round) {
    SetupCards(round.NumberOfCards, round.CardsPerPage);
    _roundHasStarted = true;
    ShowRoundIfReady();
}

void ZidorRoomScene::ShowRoundIfReady() {
    if (!_roundHasStarted || _layout != Layout::Done) return;
    for (const auto& page : _pages)
        if (page) page->SetActive(true);
    GoToGameplay();
}

void ZidorRoomScene::GoToGameplay() {
    QzLogger::LogNormal("ZidorRoomScene", "MATCH_START_BUG - 12 - GoToGameplay _showingGameView: {0} and moveTime: {1}",
                        _showingGameView, cMoveTime);
    if (std::exchange(_showingGameView, true)) return;
    if (_audio) _audio->PostEvent(_roundStartAudioEvent);
    MoveCamera(*_gameplayCameraTarget, cMoveTime,
               [this] { _actionRegistry->TriggerAction("finish_move_to_gameplay_camera"); });
    if (_zidorCards.empty() || !_zidorCards.front()) return;
    const auto intros = static_cast<int32_t>(_zidorCards.front()->TotalIntroAnimations());
    const auto intro = static_cast<size_t>(intros > 0 ? _random.Range(0, intros - 1) : 0); // the same for all cards
    float delay = 0.25f;
    for (const auto& card : _zidorCards)
        if (card) PlayIntroLater(*card, intro, delay += 0.2f);
}

void ZidorRoomScene::PlayIntroLater(ZidorCard& card, size_t intro, float delay) {
    if (!card._animator) return;
    card._animator->Owner().SetActive(false);
    GetWorld().Animations.CallLater(&card, delay, [&card, intro] {
        card._animator->Owner().SetActive(true);
        card.PlayIntroAnimation(intro);
    });
}

void ZidorRoomScene::OnZidorRoundEnd(const ZidorRoundEndEvent& end) {
    const auto sim = _zidorSimProvider->Sim();
    if (sim && sim->RoomType() == ProtoZidorRoom::ERoomType::Single && !end.UserExit)
        StartRoutine(WaitForLastItems());
    else
        GoToWaiting(cMoveTime);
}

// In rooms with hidden items, the cards stay visible until the effects of the last bingos have ended.
Routine ZidorRoomScene::WaitForLastItems() {
    const TimeSpan end = GetWorld().GameTime.Elapsed() + cLongestItemEffects;
    const auto effects = [this] {
        const auto room = _dataProvidingService->GetDataProvider<ZidorRoomDataProvider>();
        return room ? room->SingleRoomZidor() : 0;
    };
    while (effects() > 0 && GetWorld().GameTime.Elapsed() < end) co_await NextFrame();
    if (effects() > 0)
        QzLogger::LogError("ZidorRoomScene",
                           "{0} :: OnZidorRoundEnd :: has been timeout dataProvider.SingleRoomZidor {1}",
                           "ZidorRoomScene", effects());
    GoToWaiting(cMoveTime);
}

void ZidorRoomScene::GoToWaiting(float moveTime) {
    QzLogger::LogNormal("ZidorRoomScene", "MATCH_START_BUG - 15 - GoToWaiting");
    _layout = Layout::None; // the next round has different cards
    ++_round;
    _roundHasStarted = false;
    if (!std::exchange(_showingGameView, false)) return;
    if (_audio) _audio->PostEvent(_roundEndAudioEvent);
    MoveCamera(*_waitingCameraTarget, moveTime);
    if (moveTime <= 0 || _zidorCards.empty() || !_zidorCards.front()) return;
    const auto outros = static_cast<int32_t>(_zidorCards.front()->TotalOuttroAnimations());
    const auto outro = static_cast<size_t>(outros > 0 ? _random.Range(0, outros - 1) : 0);
    float delay = 0;
    for (const auto& card : _zidorCards)
        if (card)
            GetWorld().Animations.CallLater(card, delay += 0.05f, [card, outro] { card->PlayOuttroAnimation(outro); });
}

void ZidorRoomScene::MoveCamera(const SceneObject& target, float moveTime, std::function<void()> arrived) {
    SceneObject& root = *_cameraRoot;
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(root);
    const Placement& to = target.Place;
    if (moveTime <= 0) {
        root.Place.position = to.position;
        root.Place.depth = to.depth;
        root.Place.turn = to.turn;
        return;
    }
    Tween moves[] = {Toward(root, &Placement::position, to.position, moveTime),
                     Toward(root, &Placement::depth, to.depth, moveTime), TurnTo(root, to.turn, moveTime)};
    moves[0].done = std::move(arrived);
    for (Tween& move : moves) {
        move.ease = Ease::QuadraticInOut;
        tweens.Start(std::move(move));
    }
}

void ZidorRoomScene::OnHideRoom() {
    GoToWaiting(0);
    Owner().SetActive(false);
    ClearCards();
}

// Moves all cards to their final positions when the first ball is called.
void ZidorRoomScene::OnNewBall() {
    if (!std::exchange(_firstBall, false)) return;
    for (const auto& card : _zidorCards)
        if (card) card->ForcePosition();
}

ZidorCard* ZidorRoomScene::FindCard(int32_t index) const {
    return index >= 0 && index < std::ssize(_zidorCards) ? _zidorCards[static_cast<size_t>(index)].Get() : nullptr;
}

void ZidorRoomScene::OnSpawnPowerup(const SpawnPowerupParam& spawned) {
    if (ZidorCard* card = FindCard(spawned.CardIndex)) card->SpawnBoardPowerup(spawned);
}
void ZidorRoomScene::OnActivatePowerup(const ActivatePowerupParam& activated) {
    if (ZidorCard* card = FindCard(activated.CardIndex)) card->ActivateBoardPowerup(activated);
}
void ZidorRoomScene::OnRemovePowerup(const SpawnPowerupParam& removed) {
    if (ZidorCard* card = FindCard(removed.CardIndex)) card->RemoveBoardPowerup(removed);
}

void ZidorRoomScene::OnCameraShake(const CameraShakeParam& shake) {
    if (!_mainCam) return;
    SceneObject& eye = _mainCam->Owner();
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(eye);
    eye.Place.position = {};
    eye.Place.turn = {};
    const float distance = shake.PositionShake * cShakeUnits, turn = shake.RotationShake;
    tweens.Start(Shake(eye, &Placement::position, Vec2{distance, distance}, shake.Duration,
                       {.vibrato = static_cast<float>(shake.PositionVibrato), .isFading = shake.FadeOut}));
    tweens.Start(Shake(eye, &Placement::turn, Vec3{turn, turn, turn}, shake.Duration,
                       {.vibrato = static_cast<float>(shake.RotationVibrato), .isFading = shake.FadeOut}));
}

} // namespace Brackwen::Client
