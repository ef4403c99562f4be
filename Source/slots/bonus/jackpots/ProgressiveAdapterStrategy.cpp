#include "slots/bonus/jackpots/ProgressiveAdapterStrategy.h"

#include "slots/bonus/jackpots/ClassicProgressiveController.h"
#include "slots/bonus/jackpots/ProgressiveSymbolFrame.h"
#include "slots/bonus/jackpots/ProgressiveWinCelebrationContainer.h"
#include "slots/effects/SortingLayer.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ProgressiveAdapterStrategy, AProgressiveAdapterStrategy,
            (SpinButtonStrategy, ProgressiveSpinButtonStates, ReelSpinConfigurationData, ReelSpinProgressiveSymbolOdds,
             SymbolHeight, SymbolScale, ProgressiveSymbolZDepth, ProgressiveSymbolLayerIndex, UsingSortingGroup,
             SortingLayer, SortingOrder),
            (ShowProgressiveWinCelebration), "SFXRollup")

static constexpr const char* cBundle = ClassicProgressiveController::cArtBundle;
static constexpr const char* cPanelTag = "ProgressiveContainer";

static ClassicProgressiveController& JackpotsOf(const AViewStrategy& strategy) {
    return strategy.Game().Service<ClassicProgressiveController>();
}

// Ends the panel's celebration, because the next stage uses the same panel.
void ProgressiveAdapterStrategy::Destroyed() {
    if (_isCelebrating && _panel) _panel->EndWinCelebration();
}

Routine ProgressiveAdapterStrategy::Init() {
    _isEnabled = !Game().Configuration.GameData.IsHighRoller;
    if (_isEnabled) Game().Models.AddModel("ProgressiveModelStrategy");
    co_await NextFrame();
}

Routine ProgressiveAdapterStrategy::LoadAssets() {
    if (!_isEnabled) co_return;
    co_await JackpotsOf(*this).BuildProgressivePools();
    if (!GetProgressiveActiveOnGame()) co_return;
    _currentFullWager = Game().Service<WagerController>().GetTotalWager();
    co_await CreateProgressiveContainer();
    if (const auto& reels = ReelSpinConfigurationData; reels && static_cast<int32_t>(reels->SymbolPositionDelta) != 0)
        SymbolHeight = static_cast<int32_t>(reels->SymbolPositionDelta);
    if (SpinButtonStrategy) BuildSpinButtonStates();
    On(CoreEvents::CHANGE_WAGER_COMPLETE, &ProgressiveAdapterStrategy::Handle_CHANGE_WAGER_COMPLETE);
    On(CoreEvents::INIT_COMPLETE_VIEW_UNLOCK, &ProgressiveAdapterStrategy::UpdateSpinButtonStates);
}

Routine ProgressiveAdapterStrategy::CreateProgressiveContainer() {
    const ProgressiveAssets assets = JackpotsOf(*this).GetProgressiveAssets();
    Ref<SceneObject> built;
    SceneObject* container = Game().Tags.Get(cPanelTag);
    if (!container) {
        co_await BuildSceneObject(Game(), cBundle, assets.ProgressiveContainerPath, built,
                                  {.anchor = AnchorLocation::UpperCenter});
        container = built.Get();
        if (container && !Game().Tags.Get(cPanelTag)) { // the tag lets later stages find this panel
            auto& tag = container->Add<TagComponent>();
            tag.Tag = cPanelTag;
            tag.InitOnce();
        }
    }
    if (!container) co_return;
    if (assets.ProgressiveContainerOffset) SetLocalPosition(*container, *assets.ProgressiveContainerOffset);
    _panel = container->GetBelow<ProgressiveContainerControllerMulti>();
    if (_panel) _panel->Initialize();
}

void ProgressiveAdapterStrategy::BuildSpinButtonStates() {
    const ColorAsset color = JackpotsOf(*this).GetProgressiveAssets().SpinButtonColor;
    _jackpotStates.Clear();
    for (const auto& state : ProgressiveSpinButtonStates) {
        state->ButtonColor = {color.r / 255, color.g / 255, color.b / 255, 1};
        _jackpotStates.Add(state->StateName, state);
        state->Init(*SpinButtonStrategy);
    }
    // _plainStates is still empty during the first call. UpdateSpinButtonStates() adds the plain states later.
    for (const auto& [name, state] : _plainStates) _jackpotStates.TryAdd(name, state);
}

void ProgressiveAdapterStrategy::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    if (data.Is<BetResponse>()) _currentFullWager = data.As<BetResponse>()._totalBet;
    UpdateSpinButtonStates();
}

void ProgressiveAdapterStrategy::UpdateSpinButtonStates() {
    const bool isQualified = ProgressiveIsQualified();
    if (!SpinButtonStrategy || !SpinButtonStrategy->HasButton() || _showsJackpotStates == isQualified) return;
    // Copies the plain states here, because the button may be created after the jackpots.
    if (!_showsJackpotStates) {
        _plainStates = SpinButtonStrategy->States;
        for (const auto& [name, state] : _plainStates) _jackpotStates.TryAdd(name, state);
    }
    _showsJackpotStates = isQualified;
    SpinButtonStrategy->States = isQualified ? _jackpotStates : _plainStates;
    if (const auto* state = SpinButtonStrategy->CurrentState())
        SpinButtonStrategy->SetSpinButtonState({state->StateName});
}

bool ProgressiveAdapterStrategy::GetProgressiveActiveOnGame() const {
    return _isEnabled && JackpotsOf(*this).IsProgressiveActive();
}

bool ProgressiveAdapterStrategy::ProgressiveIsQualified() const {
    return _isEnabled && JackpotsOf(*this).GetJackpotLevel(_currentFullWager) > 0;
}

bool ProgressiveAdapterStrategy::ShouldShowSymbolAtIndex(int32_t reel, int32_t row) {
    if (!ProgressiveIsQualified()) return false;
    if (reel != -1 && row != -1) return JackpotsOf(*this).IsSymbolOnAtIndex(reel, row);
    return ReelSpinProgressiveSymbolOdds <= 2 || Game().Random.Range(1, ReelSpinProgressiveSymbolOdds - 1) == 1;
}

Routine ProgressiveAdapterStrategy::CreateSymbol(SceneObject& symbol, Ref<SceneObject>& marker) {
    if (!GetProgressiveActiveOnGame()) co_return;
    const std::string path = JackpotsOf(*this).GetProgressiveAssets().ProgressiveFramePath;
    co_await BuildSceneObject(
        *this, cBundle, path, marker,
        {.parent = &symbol, .offset = {0, 0, ProgressiveSymbolZDepth}, .layer = ProgressiveSymbolLayerIndex});
    if (!marker)
        co_return QzLogger::LogNormal(
            "Slots", "Progressive symbol prefab could not be instantiated, bundle:{0}, asset:{1}", cBundle, path);
    marker->Place.scale = {1, 1};
    if (auto* frame = marker->Get<ProgressiveSymbolFrame>()) frame->Initialize(SymbolHeight, SymbolScale);
    if (UsingSortingGroup)
        for (auto* graphic : marker->GetAllBelow<Graphic>()) graphic->_order = OrderIn(SortingLayer, SortingOrder);
}

void ProgressiveAdapterStrategy::ShowSymbolEffect(const SceneObject& marker, int32_t reel) {
    if (const auto* frame = marker.Get<ProgressiveSymbolFrame>(); frame && reel != -1) frame->ShowReelLandEffect();
}

Routine ProgressiveAdapterStrategy::ProcessSpinEnd() {
    if (!_isEnabled) co_return;
    const auto won = JackpotsOf(*this).GetJackpotWonOnSpin();
    if (!won) co_return;
    JackpotsOf(*this).HandleProgressiveWin();
    co_await BeginProgressiveWinCelebration(won->amount, won->display.WinContainerPath);
}

Routine ProgressiveAdapterStrategy::ShowProgressiveWinCelebration() {
    co_await NextFrame();
    const int64_t won = Values().Get<int64_t>("ProgressiveWinAmount", -1);
    if (won == -1) co_return;
    Values().Set("ProgressiveWinAmount", int64_t{-1});
    const auto display = JackpotsOf(*this).GetTierDisplayForWager(Game().Service<WagerController>().GetTotalWager());
    co_await BeginProgressiveWinCelebration(won, display ? display->WinContainerPath : "");
}

// The player receives the chips even if an asset is missing or the celebration is interrupted, because the claim is
// paid at the latest when this routine ends.
Routine ProgressiveAdapterStrategy::BeginProgressiveWinCelebration(int64_t winTotal, std::string path) {
    const auto claim = New<ShownClaim>(Game(), Game().Service<CurrencyClaimer>().AddCurrencyClaim(winTotal));
    _isCelebrating = true;
    Ref<SceneObject> shown;
    co_await BuildSceneObject(*this, cBundle, path, shown, {.anchor = AnchorLocation::MiddleCenter});
    Handle<ProgressiveWinCelebrationContainer> celebration;
    if (shown) celebration = shown->GetBelow<ProgressiveWinCelebrationContainer>();
    if (celebration) {
        celebration->Initialize(claim, winTotal, JackpotsOf(*this).GetProgressiveAssets());
        if (_panel) _panel->ShowWinCelebration();
        while (celebration && !celebration->IsComplete()) co_await NextFrame();
        if (_panel) _panel->EndWinCelebration();
    }
    claim->Claim();
    if (shown) GetWorld().Destroy(*shown);
    _isCelebrating = false;
}

Routine ProgressiveAdapterStrategy::WaitForProgressiveComplete() {
    while (_isCelebrating) co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
