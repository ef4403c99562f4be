#include "features/lobby/Shortages.h"

#include "features/hud/MetaHUDDataProvider.h"
#include "features/lobby/LobbyServices.h"
#include "features/lobby/OutOfChipsDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/rewards/TimeBonus.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/meta/GameChoices.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;
using DeferredClient::ForgetTask;

static constexpr const char *cNoChips = "fail_start_game_not_enough_chips",
                            *cNoDiamonds = "fail_draw_powerups_not_enough_diamonds";

Shortages::Shortages(const Ref<Container>& container, Ref<PopupManagerDataProvider> popups)
    : _services(*container), _container(container), _popups(std::move(popups)), _hasStore(container->Has<IStore>()) {}

void Shortages::StartListening() {
    const Ref<UIActionRegistry>& actions = _services.Actions;
    _actions.On(actions, "pre_zidor_not_enough_chips", this,
                [](Shortages& self, const StartZidorGameParam& game) { ForgetTask(self.OnNotEnoughChips(game)); });
    _actions.On(actions, "powerup_draw_not_enough_diamonds", this, [](Shortages& self, const Value& costs) {
        using Costs = std::vector<SpendableAndAmount>;
        const bool isKnown = costs.Is<Costs>() && !costs.As<Costs>().empty();
        ForgetTask(self.OnNotEnoughDiamonds(isKnown ? costs.As<Costs>().front().Amount : -1));
    });
    _actions.On(actions, "offer_consolation_popup", this, &Shortages::OfferGiftOrStore);
    _actions.On(actions, "jit_offer_popup_close", this, &Shortages::OnChipsOfferClosed);
}

// The content may start an offer in response to the command. Its popup is only known after the command's events have
// been played, so this function waits for an empty task that runs after these events.
Task<> Shortages::ReportShortage(int32_t resource, int32_t amount) {
    const auto command = New<NotEnoughResourcesCmd>();
    command->ResourceID = resource;
    command->AmmountNeeded = amount;
    co_await _services.Commands->CheckAndDispatchAsync(command);
    co_await _services.Sequencer->SequenceMeta([] { return CompletedTask(); });
}

// Does nothing if the player can pay, because locked cards also trigger this action and show their own explanation.
Task<> Shortages::OnNotEnoughChips(StartZidorGameParam game) {
    const SpendableAndAmount* unmet = FindUnmetCost(game.CostToPlay);
    if (!unmet) co_return;
    const auto smallest = _services.Content<ProtoZidorBetLevel>(BrannockMinBetLevel);
    _isGiftDue = game.NumCards == 1 && game.BetLevel->BetAmount <= smallest->BetAmount &&
                 _services.Player->EligibleConsolationOfferAmount() > 0;
    co_await ReportShortage(Resources::Chips, unmet->Amount);
    if (_popups->HasPopupToShow(cNoChips))
        _services.Actions->TryTriggerAction(cNoChips);
    else
        OfferGiftOrStore();
}

Task<> Shortages::OnNotEnoughDiamonds(int32_t amount) {
    co_await ReportShortage(Resources::Diamonds, amount);
    if (_popups->HasPopupToShow(cNoDiamonds))
        _services.Actions->TryTriggerAction(cNoDiamonds);
    else
        ShowMessage(_services.Text(Strings::CannotAffordPowerupRollTitle),
                    _services.Text(Strings::CannotAffordPowerupRollMessage), _services.Text(Strings::VisitTheStore),
                    "enter_store_state");
}

void Shortages::OnChipsOfferClosed() const {
    const Ref<UIActionRegistry>& actions = _services.Actions;
    actions->TryTriggerAction("offer_popup_close");
    if (_services.AmountOf(Resources::Chips) >= _services.Content<ProtoZidorBetLevel>(BrannockMinBetLevel)->BetAmount)
        return;
    if (_services.Player->TimeBonus()->ReadyToCollect()) {
        actions->TryTriggerAction("Back");
        const auto hud = _container.Lock()->Resolve<IDataProvidingService>()->GetDataProvider<MetaHUDDataProvider>();
        if (hud) hud->MetaHudData->showCollectHighlight->Set(true);
        return;
    }
    actions->TryTriggerAction("enter_store_state_to_chips");
    if (_services.Player->EligibleConsolationOfferAmount() <= 0) return;
    _services.Panels().ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, _services.Text(Strings::ChipsJITWindowTitle),
        _services.Text(Strings::ChipsJITWindowMessage), false, StackInsertPosition::Active,
        {{.ButtonText = TextOf(BuiltInLocStrings::COLLECT),
          .ButtonCallback = [actions] { actions->TriggerAction("award_low_chip_bonus"); },
          .IsDefaultAction = true,
          .IsPressedByBack = true}});
}

void Shortages::OfferGiftOrStore() {
    if (std::exchange(_isGiftDue, false)) {
        _services.Panels().Open<OutOfChipsDataProvider>(nullptr, StackInsertPosition::NextInLine);
        return;
    }
    ShowMessage(_services.Text(Strings::StartGameNotEnoughChipsTitle),
                _services.Text(Strings::StartGameNotEnoughChipsMessage), TextOf(BuiltInLocStrings::GO_TO_SHOP),
                "enter_store_state_to_chips");
}

void Shortages::ShowMessage(const std::string& title, const std::string& message, const std::string& toStore,
                            const char* storeAction) {
    std::vector<GenericMessageBoxOption> options;
    if (_hasStore)
        options.push_back(
            {.ButtonText = toStore,
             .ButtonCallback = [actions = _services.Actions, storeAction] { actions->TryTriggerAction(storeAction); },
             .IsDefaultAction = true});
    _services.Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, title, message, true,
                                                 StackInsertPosition::Active, std::move(options));
}

} // namespace Brackwen::Client
