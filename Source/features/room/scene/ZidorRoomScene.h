#pragma once
// The scene of a bingo room, with a background and the player's cards. The cards are arranged in pages, side by side.
// When the round starts, the camera moves to the cards.
//
//     {"type": "ZidorRoomScene", "_cameraRoot": "Camera", "_mainCam": "Camera/Eye:Camera",
//      "_zidorCardPageParent": "Pages", "_waitingCameraTarget": "Waiting",
//      "_gameplayCameraTarget": "Playing", "_cardPageOffset": [1900, 0, 0],
//      "_zidorCardRootGroups": ["Rooms/OneCard", "Rooms/TwoCards", "Rooms/FourCards"], …}
//
// ZidorRoomScene handles the events in RoomEvents.h and these UI actions: "enter_zidor_room", "hide_zidor_room_scene",
// "zidor_set_card_page", "spawn_board_powerup", "active_board_powerup", "remove_board_powerup" and "camera_shake". It
// triggers "finish_move_to_gameplay_camera" when the camera has reached the cards.
#include "core/events/Subscriber.h"
#include "features/room/RoomEvents.h"
#include "features/room/card/ZidorCard.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"

namespace Brackwen::Client {

class UIManager;
class ZidorFTUEPanel;

// A page of cards. Each element of `_cardRoots` is the place for a card.
class ZidorCardRootGroup final : public Component {
public:
    static void Describe(DescriptionOf<ZidorCardRootGroup>& type);
    std::vector<Handle<SceneObject>> _cardRoots;
    float _width = 720; // minimum width that the camera shows

    int32_t CardsPerPage() const noexcept { return static_cast<int32_t>(_cardRoots.size()); }
    SceneObject* GetRootForCard(int32_t cardIndex) const { // `cardIndex` counts across all pages
        return _cardRoots.empty() ? nullptr : _cardRoots[static_cast<size_t>(cardIndex) % _cardRoots.size()].Get();
    }
};

class ZidorRoomScene final : public Component {
public:
    static void Describe(DescriptionOf<ZidorRoomScene>& type);

    Handle<SceneObject> _cameraRoot, _waitingCameraTarget, _gameplayCameraTarget;
    Handle<Camera> _mainCam; // a descendant of `_cameraRoot`
    std::string _roundStartAudioEvent = "Play_ui_game_countdown_set_cards";
    std::string _roundEndAudioEvent = "Play_ui_game_countdown_set_cards";
    DataKeyRoot _zidorCardsArrayKey = DataKeyRoot::Parse("Cards");
    Handle<SceneObject> _zidorCardPageParent; // moves when the page changes
    std::vector<Ref<SceneObject>> _zidorCardRootGroups;
    // The offset from one page to the next. It must be large enough that even wide windows show only one page.
    Vec3 _cardPageOffset{0, 0, 5};
    Handle<SceneObject> _walletRoot, _backgroundRoot;
    Ref<SceneObject> _walletTemplate;

    // Creates the cards. Only the first call in a round has an effect. The cards are shown when they have been created
    // and the round has started.
    void SetupCards(int32_t cardCount, int32_t cardsPerPage);
    void SetCardPage(int32_t page, bool instant);
    void ClearCards();
    const std::vector<Handle<ZidorCard>>& Cards() const noexcept { return _zidorCards; }

    void Start() override;
    void Destroyed() override;

private:
    void ShowBackground();
    void OpenTutorialPanel();

    void OnZidorSetupCard(const ZidorSetupCardEvent& cards);
    void OnZidorRoundStart(const ZidorRoundStartEvent& round);
    void OnZidorRoundEnd(const ZidorRoundEndEvent& end);
    Routine WaitForLastItems();

    void BuildPages(const Ref<SceneObject>& cardModel, int32_t cardCount, int32_t cardsPerPage);
    void BuildCard(const Ref<SceneObject>& model, const ZidorCardRootGroup& page, int32_t index);
    const SceneObject* ChooseGroup(int32_t cardCount, int32_t& cardsPerPage) const;

    void ShowRoundIfReady();
    void GoToGameplay();
    void GoToWaiting(float moveTime);
    void MoveCamera(const SceneObject& target, float moveTime, std::function<void()> arrived = nullptr);
    void PlayIntroLater(ZidorCard& card, size_t intro, float delay);

    void OnEnterRoom() { Owner().SetActive(true); }
    void OnHideRoom();
    void OnSetCardPage(const std::string&, const Value& param);
    void OnNewBall();
    void OnSpawnPowerup(const SpawnPowerupParam& spawned);
    void OnActivatePowerup(const ActivatePowerupParam& activated);
    void OnRemovePowerup(const SpawnPowerupParam& removed);
    void OnCameraShake(const CameraShakeParam& param);
    ZidorCard* FindCard(int32_t index) const;

    Ref<IAssetLoader> _assetLoader;
    Ref<IDataProvidingService> _dataProvidingService;
    Ref<ISimulationProvider<ZidorSim>> _zidorSimProvider;
    Ref<UIActionRegistry> _actionRegistry;
    Ref<BrackwenStackPanelManager> _panels;
    Ref<QzAudioManager> _audio;

    Subscriber _subscriber;
    std::vector<Handle<ZidorCard>> _zidorCards;
    std::vector<Handle<SceneObject>> _pages;
    Handle<ZidorFTUEPanel> _ftuePanel;
    enum class Layout { None, Loading, Done } _layout = Layout::None;
    int32_t _round = 0; // number of rounds so far; used to ignore cards that were still loading for an earlier round
    bool _roundHasStarted = false, _showingGameView = false, _firstBall = true;
    LCGRandom _random; // for visual effects only
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
