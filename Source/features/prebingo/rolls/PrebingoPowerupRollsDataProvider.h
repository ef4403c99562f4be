#pragma once
// Powerups for the next round: the player pays for bundles, compares them, and takes one along, or none.
//
//     const auto intent = New<PowerupRollIntent>();
//     panels->ActivatePanel(room->PowerupRollPanelTemplate, UILayerId::LocalPopupLayer3,
//                           {{&TypeOf<PrebingoPowerupRollsDataProvider>(), intent}});
//
// It ends with "start_zidor_game". The bundles belong to the player: they are still there the next time.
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
    Own<IntModel> CurrentShownBundle{1}, NumBundles; // the shown one counts from 1
    Own<ArrayModel> SelectedBundle;                  // RolledPowerupModels, as many as the room has places
    Own<BoolModel> CanScrollLeft, CanScrollRight, ShowScrollCTA;

    Own<FloatModel> BundleScore, MeterFill; // the meter is full (1) at the room's MaxRollScore
    Own<StringModel> BundleRatingText;
    Own<SpriteModel> BundleRatingImage;

    Own<BoolModel> IsAwaitingBundle; // the player has paid for it, but the server hasn't answered yet
    Own<BoolModel> SpinBtnActiveState{true}, IsPremiumDraw, IsDealingCards, IsGoingToGame, SlideOffScreen,
        ShowPlayButtonIntro, SlotsUnlocked, ShowPaytableCTA, ShowPowerupDetails;
    Own<IntModel> CardIndex; // the number of cards
    Own<ConnectivityPresentationModel> ConnectivityModel;

    // For testers: powerups that the next roll is to bring.
    Ref<ChoiceModel> PowerUpCardOptions;
    Own<StringModel> CheatPowerUpCount{"Add"};

private:
    using Bundles = std::vector<Ref<PowerupsBundle>>;

    const Ref<MetaSimulation>& Player() const { return _player; }
    const RollSettings& Settings() const { return *_intent->ZidorRoom->PowerupRollSettings; }
    void Trigger(const char* action, const Value& param = {}) { _actionRegistry->TryTriggerAction(action, param); }
    Bundles GetBundles() const;
    Ref<PowerupsBundle> Shown() const; // null if there is none
    std::vector<Ref<RolledPowerupModel>> FilledPlaces() const;

    // The display of a bundle.
    void ShowPlaces(bool showImmediate);
    void ShowBundleCount();
    void OnContentChanged();
    void ShowScore(bool celebrates);
    Task<> FillMeter(float fill, bool celebrates, bool hasSound);
    float FillOf(FixedPointNumber score) const;

    // A roll.
    void OnRollStandard() { Roll(false); }
    void OnRollPremium() { Roll(true); }
    void Roll(bool isPremium);
    Task<> Send(Ref<RollPowerupBundleCmd> roll);
    Task<> ContinueRoll();
    Task<bool> WaitForNewBundle();
    Task<> Deal();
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
    HashSet<int32_t> _rolledHere; // bundles rolled since the dialog opened
    int32_t _meterRun = 0;        // the number of the latest FillMeter() call; earlier calls stop
    bool _isHiding = false;       // the screen was hidden, so no round may begin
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
    Ref<IUITelemetry> _telemetry; // this and _connectivity may be null
    Ref<IConnectivityController> _connectivity;
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
