#include "features/room/RoomCheats.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/zidor/cards/SingleCardData.h"
#include "game/zidor/round/RoundCommands.h"
#include "runtime/text/NumberText.h"
#include "screens/BuiltInLocStrings.h"

namespace Brackwen::Client {

RoomCheats::RoomCheats(const Ref<RoundContext>& round, Ref<Daubing> daubs)
    : RoundPart(round), _daubs(std::move(daubs)) {
    _daubs->Cheat = WeakDelegate(this, &RoomCheats::CreateCheatCommand);
}

void RoomCheats::Listen() {
    _actions.On(_round->Actions, this,
                {{"DEBUG_toggle_daub_cheat", &RoomCheats::OnToggleDaubCheat},
                 {"DEBUG_add_power_up", &RoomCheats::OnTogglePowerupCheat},
                 {"DEBUG_catch_up", &RoomCheats::OnDebugCatchUpCheat},
                 {"DEBUG_end_game", &RoomCheats::OnDebugEndGameCheat},
                 {"DEBUG_test_zidor_game_error", &RoomCheats::OnDebugTestZidorGameError},
                 {"DEBUG_cheat_zidor", &RoomCheats::OnToggleCheatZidor},
                 {"DEBUG_cheat_all_zidor", &RoomCheats::OnToggleCheatAllZidor}});
}

void RoomCheats::SetUp(DataProviderBase& screen) {
    const auto offer = [&](const char* name, Ref<ChoiceModel>& choice, const std::vector<std::string>& options) {
        if (choice) screen.RemoveModel(name);
        choice = options.empty() ? nullptr : New<ChoiceModel>(options);
        if (choice) screen.AddModel(name, choice);
    };
    std::vector<std::string> cards, powerups;
    for (int32_t i = 0; i < _round->MyCardCount->Value(); ++i) cards.push_back(std::to_string(i));
    offer("CardIndexOptions", _cards, cards);
    _cheatPowerups =
        _round->Content->GetOrDefaultByID<ProtoCheatPowerups>(HardCodedProtoIDs::Powerups::CheatPreplacedPowerUp);
    if (_cheatPowerups)
        for (const auto& powerup : _cheatPowerups->Powerups) powerups.push_back(TextOf(powerup->FriendlyName));
    offer("PowerUpOptions", _powerups, powerups);
    _round->CheatPowerUpState->Set("Power up off");
}

std::optional<Ref<ISimCommand>> RoomCheats::CreateCheatCommand(const CardModel& card, const CardSpaceModel& space) {
    using namespace Vintrel::Sim::ZidorSim;
    const auto fill = [&](const auto& command) {
        command->CardIndex = card.CardIndex->Value();
        command->Index = space.Index;
        return Ref<ISimCommand>(command);
    };
    if (_daubCheatActive) return fill(New<DEBUG_CheatDaubSpaceCmd>());
    if (!_powerupCheatActive) return std::nullopt;
    if (space.Powerup || !_powerups) return Ref<ISimCommand>();
    const auto command = New<DEBUG_CheatActivatePowerupCmd>();
    command->Powerup = _cheatPowerups->Powerups.at(static_cast<size_t>(_powerups->Index()));
    return fill(command);
}

void RoomCheats::OnToggleDaubCheat() {
    _powerupCheatActive = false;
    _round->CheatPowerUpState->Set("Power up off");
    _daubCheatActive = !_daubCheatActive;
    QzLogger::LogNormal("ZidorRoomDataProvider", "Daub cheat toggled: {0}", _daubCheatActive ? "ON" : "OFF");
}

void RoomCheats::OnTogglePowerupCheat() {
    _daubCheatActive = false;
    _powerupCheatActive = !_powerupCheatActive;
    _round->CheatPowerUpState->Set(_powerupCheatActive ? "Power up ON" : "Power up OFF");
}

void RoomCheats::OnDebugCatchUpCheat() { RoundContext::Run(DaubEverything()); }

Task<> RoomCheats::DaubEverything() {
    const ArrayModel::Elements cards = _round->Cards->Items();
    for (const Ref<ModelBase>& card : cards)
        for (const Ref<ModelBase>& space : card.Cast<CardModel>()->Spaces->Items())
            co_await _daubs->AttemptDaubSpace(card.Cast<CardModel>(), space.Cast<CardSpaceModel>(), false);
}

void RoomCheats::OnDebugEndGameCheat() { RoundContext::Run(EndRound()); }

// Ends the round explicitly, because the room doesn't report that no bingos are left.
Task<> RoomCheats::EndRound() {
    if (_round->HasEnded()) co_return;
    const auto command = New<Vintrel::Sim::ZidorSim::DEBUG_EndGameCmd>();
    if (_round->Commands->CanExecuteCommand(*command) && co_await _round->CheckAndDispatchAsync(command))
        _round->End(false, "Ended by a tester");
}

void RoomCheats::OnDebugTestZidorGameError() {
    RoundContext::Run(_round->CheckAndDispatchAsync(New<Vintrel::Sim::ZidorSim::ExitGameCmd>()));
    _round->End(false, "Test Error - End Game");
    const auto restart = [dialogs = _round->ConnectivityDialogs] {
        if (dialogs) dialogs->RestartAppDueToBadGameState();
    };
    _round->Panels.Lock()->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, "Error",
        "This is a test error message. Press OK to exit the bingo game, or Reset to restart the client.", false,
        StackInsertPosition::Active,
        {{.ButtonText = TextOf(BuiltInLocStrings::OK), .IsDefaultAction = true},
         {.ButtonText = TextOf(BuiltInLocStrings::RESET), .ButtonCallback = restart}});
}

void RoomCheats::OnToggleCheatZidor() { CheatZidorSingleCard(_cards->Index()); }

void RoomCheats::OnToggleCheatAllZidor() {
    for (int32_t i = 0; i < _round->MyCardCount->Value(); ++i) CheatZidorSingleCard(i);
}

// Daubs the spaces above the items that the card still needs for a bingo.
void RoomCheats::CheatZidorSingleCard(int32_t cardIndex) {
    _daubCheatActive = true;
    const auto card = _round->GetCard(cardIndex);
    const auto hiddenItems = card ? card->CardData->RoomSingleCardData() : nullptr;
    if (!hiddenItems || card->CardData->CardState() == ZidorCardData::ECardState::Locked) return;

    const auto revealedOfKind = hiddenItems->RevealedSingleItemTypeDic();
    const auto& revealed = hiddenItems->RevealedFullImageItems();
    const auto& items = hiddenItems->ItemDistribution()->Items();
    std::vector<int32_t> wanted; // item numbers, starting at 1
    for (const auto& condition : hiddenItems->ZidorConditions()) {
        const int32_t* count = revealedOfKind.Find(condition->Item);
        int32_t missing = condition->Quantity - (count ? *count : 0);
        for (int32_t number = 1; missing > 0 && number <= static_cast<int32_t>(items.size()); ++number) {
            if (items[static_cast<size_t>(number - 1)] != condition->Item || std::ranges::count(revealed, number) != 0)
                continue;
            wanted.push_back(number);
            --missing;
        }
    }
    for (const Ref<ModelBase>& each : card->Spaces->Items()) {
        const auto space = each.Cast<CardSpaceModel>();
        const auto& data = card->CardData->GetSpace(space->Index);
        if (std::ranges::count(wanted, hiddenItems->ItemAt(data->Column(), data->Row())) != 0)
            RoundContext::Run(_daubs->AttemptDaubSpace(card, space, false));
    }
}

} // namespace Brackwen::Client
