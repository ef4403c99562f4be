#pragma once
// Data for the dialog in which the player buys bundles of powerups, compares them, and takes up to one into the next
// round.
//
//     const auto intent = New<PowerupRollIntent>();
//     panels->ActivatePanel(room->PowerupRollPanelTemplate, UILayerId::LocalPopupLayer3,
//                           {{&TypeOf<PrebingoPowerupRollsDataProvider>(), intent}});
//
// The dialog triggers "start_zidor_game" at the end. The player keeps the bundles, so they are still available when the
// dialog is opened again.
#include "engine/device/Preferences.h"
#include "features/connectivity/ConnectivityPresentationModel.h"
#include "features/prebingo/rolls/RolledPowerupModel.h"
#include "game/powerups/PowerupBundles.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "runtime/collections/HashSet.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/ISequencer.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class IUITelemetry;
class QzAudioManager;

class PrebingoPowerupRollsDataProvider final : public BrackwenDataProviderBase, public IBackHandler {
public:
    static void Describe(DescriptionOf<PrebingoPowerupRollsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PowerupRollIntent
    void OnAdd() override;
    void OnRemove() override;
    void OnBackButtonPressed() override;
    void OnHide() { _isHiding = true; }

    using RollCost = CostModel<PowerupRollCostContext>;
    Ref<RollCost> StandardRerollCost, PremiumRerollCost;
    Own<BoolModel> IsStandardFree;
    Own<IntModel> CurrentShownBundle{1}, NumBundles; // CurrentShownBundle starts at 1
    Own<ArrayModel> SelectedBundle;                  // RolledPowerupModels, one for each powerup slot of the room
    Own<BoolModel> CanScrollLeft, CanScrollRight, ShowScrollCTA;

    Own<FloatModel> BundleScore, MeterFill; // MeterFill is 1 at the room's MaxRollScore
    Own<StringModel> BundleRatingText;
    Own<SpriteModel> BundleRatingImage;

    Own<BoolModel> IsAwaitingBundle; // waiting for the bundle of the current roll
    Own<BoolModel> SpinBtnActiveState{true}, IsPremiumDraw, IsDealingCards, IsGoingToGame, SlideOffScreen,
        ShowPlayButtonIntro, SlotsUnlocked, ShowPaytableCTA, ShowPowerupDetails;
    Own<IntModel> CardIndex; // number of cards
    Own<ConnectivityPresentationModel> ConnectivityModel;

    // For testers: selects the powerups that the next roll produces.
    Ref<ChoiceModel> PowerUpCardOptions;
    Own<StringModel> CheatPowerUpCount{"Add"};

private:
    using Bundles = std::vector<Ref<PowerupsBundle>>;

    const Ref<MetaSimulation>& Player() const { return _player; }
    const RollSettings& Settings() const { return *_intent->ZidorRoom->PowerupRollSettings; }
    void Trigger(const char* action, const Value& param = {}) { _actionRegistry->TryTriggerAction(action, param); }
    Bundles GetBundles() const;
    int32_t ShownBundle() const;               // index of the selected bundle; 0 if there are no bundles
    Ref<PowerupsBundle> CurrentBundle() const; // null if there are no bundles
    std::vector<Ref<RolledPowerupModel>> FilledPlaces() const;

    // Displaying a bundle.
    void ShowPlaces(bool showImmediate);
    void ShowBundleCount();
    void OnContentChanged();
    void ShowScore(bool celebrates);
    Task<> FillMeter(float fill, bool celebrates, bool hasSound);
    float MeterFillOf(FixedPointNumber score) const;

    // Rolling a bundle.
    void OnRollStandard() { Roll(false); }
    void OnRollPremium() { Roll(true); }
    void Roll(bool isPremium);
    Task<> SendRoll(Ref<RollPowerupBundleCmd> roll);
    Task<> ContinueRoll();
    Task<bool> WaitForNewBundle();
    Task<> DealCards();
    Task<> ShowSpin();
    void ReportBundle(bool isTaken);

    // Browsing the bundles.
    void OnShowLeft() { Browse(-1); }
    void OnShowRight() { Browse(1); }
    void Browse(int32_t step);
    Task<> ShowSwap(bool isLeft);

    // Starting the round.
    void OnBundleChosen();
    void OnSkipRoll();
    void OnReturnToRoll();
    void OnEnterMatchmaking();
    Task<> EnterRound();
    Task<> IntroducePlayButton();
    void OnShowPaytable();

    Ref<ProtoCheatPowerups> CheatPowerups() const; // null if the content has none
    void SetupCheats();
    void OnCheatRollStandard() { CheatRoll(false); }
    void OnCheatRollPremium() { CheatRoll(true); }
    void OnCheatAdd(const std::string&, const Value&);
    void OnCheatClear(const std::string&, const Value&);
    void CheatRoll(bool isPremium);

    Ref<PowerupRollIntent> _intent;
    Ref<MetaSimulation> _player;
    Ref<ProtoMiscellaneous> _misc;
    Ref<PowerupRollCostContext> _costContext;
    HashSet<int32_t> _rolledHere; // indexes of the bundles rolled since the dialog was opened
    int32_t _meterRun = 0;        // identifies the latest call of FillMeter(); earlier calls stop
    bool _isHiding = false;       // the screen was hidden, so no round may start
    std::vector<ProtoRef<ProtoPowerup>> _cheatPowerups;

    Ref<UIActionRegistry> _actionRegistry;
    Ref<IProtoResolver> _protoResolver;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Ref<DeferredClient::CommandDispatcher> _commandDispatcher;
    Ref<DeferredClient::ISequencer> _sequencer;
    Ref<IClock> _clock;
    Ref<Engine::Preferences> _preferences;
    Ref<QzAudioManager> _audio;
    WeakRef<BrackwenStackPanelManager> _panels;
    Ref<IUITelemetry> _telemetry; // _telemetry and _connectivity may be null
    Ref<IConnectivityController> _connectivity;
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
