// What testers can do in a round. The simulation lets nobody else.
#include "core/logging/QzLogger.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/zidor/cards/SingleCardData.h"
#include "game/zidor/round/RoundCommands.h"
#include "runtime/text/NumberText.h"
#include "screens/BuiltInLocStrings.h"

namespace Brackwen::Client {

void ZidorRoomDataProvider::SetupCheats() {
    const auto offer = [this](const char* name, Ref<ChoiceModel>& choice, const std::vector<std::string>& options) {
        if (choice) RemoveModel(name);
        choice = options.empty() ? nullptr : New<ChoiceModel>(options);
        if (choice) AddModel(name, choice);
    };
    std::vector<std::string> cards, powerups;
    for (int32_t i = 0; i < MyCardCount->Value(); ++i) cards.push_back(std::to_string(i));
    offer("CardIndexOptions", CardIndexOptions, cards);
    _cheatPowerups =
        _protoResolver->GetOrDefaultByID<ProtoCheatPowerups>(HardCodedProtoIDs::Powerups::CheatPreplacedPowerUp);
    if (_cheatPowerups)
        for (const auto& powerup : _cheatPowerups->Powerups) powerups.push_back(TextOf(powerup->FriendlyName));
    offer("PowerUpOptions", PowerUpOptions, powerups);
    CheatPowerUpState->Set("Power up off");
}

void ZidorRoomDataProvider::OnToggleDaubCheat() {
    _powerupCheatActive = false;
    CheatPowerUpState->Set("Power up off");
    _daubCheatActive = !_daubCheatActive;
    QzLogger::LogNormal("ZidorRoomDataProvider", "Daub cheat toggled: {0}", _daubCheatActive ? "ON" : "OFF");
}

void ZidorRoomDataProvider::OnTogglePowerupCheat() {
    _daubCheatActive = false;
    _powerupCheatActive = !_powerupCheatActive;
    CheatPowerUpState->Set(_powerupCheatActive ? "Power up ON" : "Power up OFF");
}

void ZidorRoomDataProvider::OnDebugCatchUpCheat() { Run(DaubEverything()); }

Task<> ZidorRoomDataProvider::DaubEverything() {
    const ArrayModel::Elements cards = Cards->Items();
    for (const Ref<ModelBase>& card : cards)
        for (const Ref<ModelBase>& space : card.Cast<CardModel>()->Spaces->Items())
            co_await AttemptDaubSpace(card.Cast<CardModel>(), space.Cast<CardSpaceModel>(), false);
}

void ZidorRoomDataProvider::OnDebugEndGameCheat() {
    const auto command = New<Vintrel::Sim::ZidorSim::DEBUG_EndGameCmd>();
    if (_commandDispatcher->CanExecuteCommand(*command)) Run(CheckAndDispatchAsync(command));
}

void ZidorRoomDataProvider::OnDebugTestZidorGameError() {
    Run(CheckAndDispatchAsync(New<Vintrel::Sim::ZidorSim::ExitGameCmd>()));
    ZidorRoundEnded(false, "Test Error - End Game");
    const auto restart = [dialogs = _connectivityDialogs] {
        if (dialogs) dialogs->RestartAppDueToBadGameState();
    };
    _panels.Lock()->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, "Error",
        "This is a test error message. Press OK to exit the bingo game, or Reset to restart the client.", false,
        StackInsertPosition::Active,
        {{.ButtonText = TextOf(BuiltInLocStrings::OK), .IsDefaultAction = true},
         {.ButtonText = TextOf(BuiltInLocStrings::RESET), .ButtonCallback = restart}});
}

void ZidorRoomDataProvider::OnToggleCheatZidor() { CheatZidorSingleCard(CardIndexOptions->Index()); }

void ZidorRoomDataProvider::OnToggleCheatAllZidor() {
    for (int32_t i = 0; i < MyCardCount->Value(); ++i) CheatZidorSingleCard(i);
}

// Daubs what hides the items that the card still needs.
void ZidorRoomDataProvider::CheatZidorSingleCard(int32_t cardIndex) {
    _daubCheatActive = true;
    const auto card = GetCard(cardIndex);
    const auto hidden = card ? card->CardData->RoomSingleCardData() : nullptr;
    if (!hidden || card->CardData->CardState() == ZidorCardData::ECardState::Locked) return;

    const auto revealedOfKind = hidden->RevealedSingleItemTypeDic();
    const auto& revealed = hidden->RevealedFullImageItems();
    const auto& items = hidden->ItemDistribution()->Items();
    std::vector<int32_t> wanted; // numbers of items
    for (const auto& condition : hidden->ZidorConditions()) {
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
        if (std::ranges::count(wanted, hidden->ItemAt(data->Column(), data->Row())) != 0)
            Run(AttemptDaubSpace(card, space, false));
    }
}

} // namespace Brackwen::Client
