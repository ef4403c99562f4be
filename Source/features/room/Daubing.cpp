// From a tap on a space to the daub that the player sees. His simulation has the daub at once; the screen shows it when
// its animation has ended, and until then bingos wait.
#include "core/logging/QzLogger.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/zidor/round/RoundCommands.h"

namespace Brackwen::Client {

static constexpr int32_t cLongestDaubWait = 10; // seconds

void ZidorRoomDataProvider::CardSpaceTapped(CardModel& card, CardSpaceModel& space) {
    Run(AttemptDaubSpace(RefTo(&card), RefTo(&space), true));
}

Task<> ZidorRoomDataProvider::AttemptDaubSpace(Ref<CardModel> card, Ref<CardSpaceModel> space, bool isUser) {
    const Ref<ISimCommand> command = DaubCommandFor(*card, *space, isUser);
    if (command && _commandDispatcher->CanExecuteCommand(*command)) co_await CheckAndDispatchAsync(command);
}

// Empty if there is nothing to daub.
Ref<ISimCommand> ZidorRoomDataProvider::DaubCommandFor(const CardModel& card, const CardSpaceModel& space,
                                                       bool isUser) {
    using namespace Vintrel::Sim::ZidorSim;
    const auto fill = [&](const auto& command) {
        command->CardIndex = card.CardIndex->Value();
        command->Index = space.Index;
        return command;
    };
    const auto sim = Sim();
    if (!sim) return nullptr;
    const Ref<SpaceData> data = card.CardData->GetSpace(space.Index);
    if (data->IsDaubed() || data->FreeSpace()) return nullptr;
    if (_daubCheatActive) return fill(New<DEBUG_CheatDaubSpaceCmd>());
    if (_powerupCheatActive) {
        if (space.Powerup || !PowerUpOptions) return nullptr;
        const auto command = fill(New<DEBUG_CheatActivatePowerupCmd>());
        command->Powerup = _cheatPowerups->Powerups.at(static_cast<size_t>(PowerUpOptions->Index()));
        return command;
    }
    if (!sim->RoomSim()->WasBallCalled(sim->RoomSim()->CommandTime(), data->Value())) {
        _actionRegistry->TryTriggerAction("play_misdaub_animation",
                                          FailDaubParam{card.CardIndex->Value(), data->Value(), isUser, "Not Called!"});
        return nullptr;
    }
    const auto command = fill(New<DaubSpaceCmd>());
    command->Powerup = data->Powerup();
    return command;
}

void ZidorRoomDataProvider::OnDaubedSpace(const DaubedSpaceEvent& daub) {
    _pendingDaubs.push_back(daub);
    // A powerup that lay on a space places its daubs itself, unless each of them has a time of its own.
    const auto powerup = daub.FromPowerup._powerupProto.Proto();
    const bool isPlaced = powerup && daub.FromPowerup.IsFromDaub() &&
                          powerup->Behavior != PowerupBehavior::DaubRandomAdjacentSpaces &&
                          powerup->Behavior != PowerupBehavior::DaubRandomAdjacentSpacesAround &&
                          powerup->Behavior != PowerupBehavior::ChainDaubSpace;
    if (isPlaced)
        _heldDaubs.push_back(daub);
    else
        Run(AnimateDaub(daub));
    if (IsSingle()) RevealItem(daub);
}

Task<> ZidorRoomDataProvider::AnimateDaub(DaubedSpaceEvent daub) {
    const auto sim = Sim();
    if (!daub.IsUserDaub) {
        const float delay = daub.AnimationData ? daub.AnimationData->DelayAnimTime : 0;
        co_await _sequencer->ScaledDelay(delay > 0 ? static_cast<int32_t>(std::lround(delay * 1000))
                                                   : _random.Range(10, 199)); // not all at once
        if (Sim() != sim) co_return;
    }
    const auto space = GetSpaceModel(daub.CardIndex, daub.Number);
    if (!space) co_return FinishDaub(daub);
    if (IsSingle()) space->RevealSpace();
    Trigger("play_daub_animation", daub);
}

void ZidorRoomDataProvider::OnDaubPlaceComplete(const DaubedSpaceEvent& daub) { FinishDaub(daub); }

void ZidorRoomDataProvider::FinishDaub(const DaubedSpaceEvent& animated) {
    const auto pending = std::ranges::find_if(_pendingDaubs, [&](const DaubedSpaceEvent& daub) {
        return daub.CardIndex == animated.CardIndex && daub.Number == animated.Number;
    });
    if (pending == _pendingDaubs.end()) return;
    const DaubedSpaceEvent daub = std::move(*pending);
    _pendingDaubs.erase(pending);

    const auto space = GetSpaceModel(daub.CardIndex, daub.Number);
    if (!space) return;
    space->IsDaubed->Set(true);
    space->IsShowingDaubHint->Set(false);
    space->IsPowerballed->Set(daub.IsPowerball);
    if (daub.AddedPowerupEnergy) {
        _actionRegistry->TryTriggerAction("show_powerup_energy_doobers", CardSpaceParam{daub.CardIndex, daub.Number});
        UpdatePowerupState(false);
    }
    // Where no scene shows the powerup at work, its daubs don't wait for one.
    if (daub.Powerup &&
        !_actionRegistry->TryTriggerAction("active_board_powerup", ActivatePowerupParam{daub.CardIndex, daub.Number}))
        PlaceDaubs({daub.CardIndex, daub.Number, daub.Powerup});
    if (IsSingle()) ShowRevealedItem(daub);
}

Task<> ZidorRoomDataProvider::WaitForPendingDaubAnimations() {
    if (!co_await WaitUntil([this] { return _pendingDaubs.empty(); }, TimeSpan::FromSeconds(cLongestDaubWait)))
        QzLogger::LogError("ZidorRoomDataProvider", "Waited longer than {0} seconds for pending daub animations!",
                           cLongestDaubWait);
}

Ref<CardModel> ZidorRoomDataProvider::GetCard(int32_t cardIndex) const {
    return cardIndex >= 0 && cardIndex < Cards->Count() ? Cards->At<CardModel>(cardIndex) : nullptr;
}

Ref<CardSpaceModel> ZidorRoomDataProvider::GetSpaceModel(int32_t cardIndex, int32_t number) const {
    const auto card = GetCard(cardIndex);
    return card ? card->FindSpace(number) : nullptr;
}

} // namespace Brackwen::Client
