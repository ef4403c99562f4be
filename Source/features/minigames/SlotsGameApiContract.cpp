#include "features/minigames/SlotsGameApiContract.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Files.h"
#include "game/HardCodedProtoIDs.h"
#include "game/resources/ResourceInventory.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "screens/assets/DataAsset.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

namespace Resources = HardCodedProtoIDs::Resources;

static constexpr float cWinSeconds = 1.35f, cCostSeconds = 0.5f, cAutoSpinSeconds = 0.3f;

void SlotsGameApiContract::Describe(DescriptionOf<SlotsGameApiContract>& type) {
    using Self = SlotsGameApiContract;
    type.Base<Object>();
    type.Constructor<>();
    type.Injects(&Self::_assetLoader, &Self::_metaSimProvider, &Self::_actionRegistry, &Self::_dataProvidingService,
                 &Self::_audio, &Self::_ui);
}

void SlotsGameApiContract::Init(RoutineHost& routineRunner) {
    _routineRunner = &routineRunner;
    _slots = _dataProvidingService->GetDataProvider<SlotsMinigameDataProvider>();
    _bet.reset();
    _actions.On(_actionRegistry, "minigame_play_animation", this, &SlotsGameApiContract::OnSpinResults);
    _actionRegistry->TryTriggerAction("update_hud_resources_instant");
}

void SlotsGameApiContract::Shutdown() {
    _actions.UnsubscribeAll();
    _slots = nullptr;
    _routineRunner = nullptr;
}

const Ref<ProtoMinigame>& SlotsGameApiContract::Minigame() const {
    if (!_slots || !_slots->Minigame()) throw InvalidOperationException("No slot machine is open.");
    return _slots->Minigame();
}

Routine SlotsGameApiContract::PerformRequest(RequestData requestData, TextCallback success, TextCallback) {
    const auto self = RefTo(this);
    if (requestData.BasePath.ends_with("state")) {
        while (_slots && _slots->IsStarting()) co_await NextFrame();
        success(JsonValue(_metaSimProvider->Sim()->SlotsManager()->GetStateResponse(Minigame())).ToJson(true));
    } else if (requestData.BasePath.ends_with("spin")) {
        _firstWin = nullptr;
        _bet.reset();
        _isSpinning = true;
        _spinResponse.clear();
        _actionRegistry->TryTriggerAction("play_slots");
        while (_isSpinning) co_await NextFrame();
        if (!_slots->HasSpun()) UpdateHUDCurrency(std::nullopt, std::nullopt, cCostSeconds); // the bet wasn't paid
        if (!_spinResponse.empty()) success(_spinResponse);
    }
}

// With a jackpot, the simulation reports the scatter win without the bet's multiplier, so it is applied here.
static JsonObject WithMultipliedScatterWin(JsonObject response) {
    const auto *events = response["ReelSpinEvents"].TryAs<JsonArray>(),
               *scatters = response["PossibleScatterPayWin"].TryAs<JsonArray>();
    if (!events || !scatters || events->Count() == 0 || scatters->Count() == 0) return response;
    JsonObject win = (*scatters)[0].As<JsonObject>();
    win.Set("Chips", win["Chips"].As<int64_t>() * response["CurrentMultiplier"].As<int64_t>());
    response.Set("PossibleScatterPayWin", JsonArray{std::move(win)});
    return response;
}

// The simulation only knows the last spin that was paid. If the player couldn't pay for a new spin, the last one is
// returned without its wins, so the reels don't change.
JsonObject SlotsGameApiContract::SpinResponse() const {
    JsonObject response =
        WithMultipliedScatterWin(_metaSimProvider->Sim()->SlotsManager()->GetSpinResponse(Minigame()));
    if (_slots->HasSpun()) return response;
    for (const char* wins : {"PLW", "ReelSpinEvents", "PossibleScatterPayWin", "WinThresholds"})
        if (response.Find(wins)) response.Set(wins, JsonArray());
    for (const char* win : {"TotalWin", "DiamondWin"})
        if (response.Find(win)) response.Set(win, 0);
    JsonObject common = response["Common"].As<JsonObject>(), balances = common["Balances"].As<JsonObject>();
    balances.Set("Deltas", JsonArray());
    common.Set("Balances", balances);
    response.Set("Common", common);
    return response;
}

// The engine passes a machine's bundle by name only, and other bundles with their folder.
static std::string PathOf(const std::string& bundleName, const std::string& assetPath) {
    static constexpr std::string_view cOwnFolder = "_zidor/";
    std::string bundle = bundleName.find('/') == std::string::npos ? "_games/" + bundleName : bundleName;
    if (bundle.starts_with(cOwnFolder)) bundle.erase(0, cOwnFolder.size());
    return Engine::JoinBelow("Bundles/_zidor", bundle + "/" + assetPath); // scripts may pass unsafe names
}

RoutineId SlotsGameApiContract::GetAssetFromBundle(const Type& type, std::string bundleName, std::string assetPath,
                                                   AssetCallback success, TextCallback failure) {
    const auto load = [](Ref<IAssetLoader> loader, const Type* type, std::string path, AssetCallback success,
                         TextCallback failure) -> Routine {
        const Ref<Object> asset = loader->Load(*type, path);
        co_await NextFrame();
        if (asset)
            success(asset);
        else if (failure)
            failure(Format("There is no {0} {1}", type->Name(), path));
    };
    std::string path = PathOf(bundleName, assetPath);
    if (const size_t dot = path.rfind('.'); dot != std::string::npos && dot > path.rfind('/')) path.resize(dot);
    return _routineRunner->Start(load(_assetLoader, &type, std::move(path), std::move(success), std::move(failure)));
}

RoutineId SlotsGameApiContract::GetStringFromFile(std::string bundleName, std::string assetPath, TextCallback success,
                                                  TextCallback failure) {
    const auto load = [](Ref<IAssetLoader> loader, std::string path, TextCallback success,
                         TextCallback failure) -> Routine {
        if (const auto file = loader->Load<DataAsset>(path))
            success(file->text());
        else if (failure)
            failure(Format("There is no text {0}", path));
        co_await NextFrame();
    };
    return _routineRunner->Start(
        load(_assetLoader, PathOf(bundleName, assetPath), std::move(success), std::move(failure)));
}

// If the player returns from the store, the machine starts again with the same bet.
int64_t SlotsGameApiContract::GetInitialWager() const {
    const int64_t balance = GetCurrencyBalance(), last = _slots->Intent->Bet;
    if (last > 0 && last <= balance) return last;
    return _metaSimProvider->Sim()->SlotsManager()->CalculateInitialBetAmount(Minigame());
}
int64_t SlotsGameApiContract::GetCurrencyBalance() const {
    return _metaSimProvider->Sim()->SlotsManager()->GetCurrencyBalance(Minigame());
}

void SlotsGameApiContract::OnSpinResults(const Value& param) {
    _isSpinning = false;
    _spinResponse = JsonValue(SpinResponse()).ToJson(true); // read now, because the next command may change the bet
    if (!param.Is<std::vector<GeneratedLoot>>()) return;
    const auto& loot = param.As<std::vector<GeneratedLoot>>();
    if (loot.empty()) return;
    _firstWin = FlightOf(loot[0]);
    _secondWin = loot.size() > 1 ? FlightOf(loot[1]) : nullptr;
}

// Returns the animation of a win that flies from the middle of the screen to the HUD. If the next spin has started
// before the win arrives, only the won amount is added to the counter.
Ref<LootVomitData> SlotsGameApiContract::FlightOf(const GeneratedLoot& loot) {
    const auto ui = _ui.Lock();
    const auto flight = LootVomitProvider::GenerateLootVomitData(loot);
    flight->UICamera = ui->UICamera;
    flight->OriginScreenPosition = ScreenPointOf(ui->Owner(), ui->UICamera.Get());
    const std::optional<int32_t> resource = loot.Proto ? std::optional(loot.Proto.ProtoID()) : std::nullopt;
    flight->OnFirstReachDestination.Add([self = WeakTo(this), resource, won = loot.WholeAmount(), spin = _spins] {
        const auto contract = self.Lock();
        if (!contract) return;
        const bool isLate = resource && spin != contract->_spins;
        contract->UpdateHUDCurrency(resource, isLate ? std::optional(won) : std::nullopt, cWinSeconds);
    });
    return flight;
}

void SlotsGameApiContract::Fly(const Ref<LootVomitData>& flight) {
    _audio->PostEvent("Play_ui_loot_vomit_level_01");
    _actionRegistry->TryTriggerAction("loot_vomit", flight);
}

void SlotsGameApiContract::UpdateHUDCurrency(std::optional<int32_t> resource, std::optional<int32_t> amount,
                                             float seconds) {
    static constexpr std::pair<int32_t, const char*> cCounters[] = {{Resources::Diamonds, "increment_HUD_diamonds"},
                                                                    {Resources::Chips, "increment_HUD_chips"},
                                                                    {Resources::Vouchers, "increment_HUD_vouchers"}};
    for (const auto& [counted, action] : cCounters)
        if (!resource || *resource == counted)
            _actionRegistry->TryTriggerAction(action, IncrementHUDParam{.TweenTime = seconds, .AmountToAdd = amount});
}

void SlotsGameApiContract::ClaimCurrency(int64_t) {
    if (!_firstWin) return UpdateHUDCurrency(std::nullopt, std::nullopt, cWinSeconds);
    const int32_t paidWith = Machine().ResourceIn.ProtoID();
    if (_isAutoSpin && paidWith == Machine().ResourceOutPrimary.ProtoID())
        return UpdateHUDCurrency(paidWith, std::nullopt, cAutoSpinSeconds);
    Fly(_firstWin);
}

void SlotsGameApiContract::HandleDiamondCelebration() {
    if (_secondWin) Fly(_secondWin);
}

void SlotsGameApiContract::HandleChangeStateEvent(std::string_view state) {
    if (state == "OnSpin") _isAutoSpin = false;
    if (state == "OnAutoSpin") _isAutoSpin = true;
}

// If the player changes the bet after pressing SPIN but before the reels turn, the new bet is charged. The HUD's
// counter has already deducted the old bet, so it is corrected.
void SlotsGameApiContract::SetWager(int32_t wagerIndex, int64_t totalBet) {
    _slots->Intent->Bet = totalBet;
    if (_bet) {
        const int64_t before = *std::exchange(_bet, totalBet);
        UpdateHUDCurrency(Machine().ResourceIn.ProtoID(), static_cast<int32_t>(before - totalBet), cCostSeconds);
    }
    _actionRegistry->TryTriggerAction("slots_bet_level_changed", wagerIndex);
}

bool SlotsGameApiContract::SpendCurrency(int64_t currencyAmountSpent, bool) {
    ++_spins;
    const int32_t paidWith = Machine().ResourceIn.ProtoID();
    const auto owned = _metaSimProvider->Sim()->Resources()->Find(paidWith);
    if ((owned ? owned->Current() : 0) < currencyAmountSpent) {
        HandleOutOfCurrency();
    } else {
        _bet = currencyAmountSpent;
        UpdateHUDCurrency(paidWith, static_cast<int32_t>(-currencyAmountSpent), cCostSeconds);
    }
    return true;
}

void SlotsGameApiContract::HandleOutOfCurrency() {
    const ProtoSlotsGame& machine = Machine();
    const std::string& behavior = machine.OutOfCurrencyBehavior;
    if (behavior.starts_with("popup")) {
        const auto leave = [actions = _actionRegistry, behavior] {
            if (behavior == "popup_leave_game") return (void)actions->TryTriggerAction("Close");
            QzLogger::LogWarning("Slots",
                                 "Out of currency behavior specified in proto indicated that it should show a popup, "
                                 "but the specific string ({0}) doesn't match any of the switch cases in code.",
                                 behavior);
        };
        _ui.Lock()->StackPanelManager->ActivateGenericMessageBox(
            UILayerId::GlobalPopupLayer, machine.OutOfCurrencyTitle, machine.OutOfCurrencyMessage, true,
            StackInsertPosition::Active,
            {{.ButtonText = TextOf(machine.OutOfCurrencyButtonLabel), .ButtonCallback = leave}});
    } else if (behavior == "direct_to_store_chips") {
        _actionRegistry->TryTriggerAction("enter_store_state_to_chips");
    } else if (behavior.starts_with("direct_to_store")) {
        QzLogger::LogWarning("Slots",
                             "Out of currency behavior specified in proto indicated that it should go to the store, "
                             "but the specific string ({0}) doesn't match any of the switch cases in code.",
                             behavior);
        _actionRegistry->TryTriggerAction("enter_store_state");
    } else {
        QzLogger::LogWarning("Slots",
                             "The out of currency behavior specified in proto ({0}) is completely unrecognized, so "
                             "nothing will happen in response to trying to play without being able to afford it",
                             behavior);
    }
}

} // namespace Brackwen::Client
