#include "features/room/Daubing.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/zidor/round/RoundCommands.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::PowerupManager;

static constexpr int32_t cLongestDaubWait = 10; // seconds

void Daubing::Listen() {
    _subscriber.SubscribeGlobal(Sim::SimEventDomains::ZidorSim(), {this, &Daubing::OnDaubedSpace});
    _actions.On(_round->Actions, this,
                {{"daub_place_complete", &Daubing::FinishDaub},
                 {"powerup_place_next_daub", &Daubing::OnPowerupPlaceNextDaub},
                 {"powerup_place_daubs", &Daubing::OnPowerupPlaceDaubs}});
}

void Daubing::ClearPendingDaubs() {
    _pendingDaubs.clear();
    _heldDaubs.clear();
}

void Daubing::CardSpaceTapped(CardModel& card, CardSpaceModel& space) {
    RoundContext::Run(AttemptDaubSpace(RefTo(&card), RefTo(&space), true));
}

Task<> Daubing::AttemptDaubSpace(Ref<CardModel> card, Ref<CardSpaceModel> space, bool isUser) {
    const Ref<ISimCommand> command = CreateDaubCommand(*card, *space, isUser);
    if (command && _round->Commands->CanExecuteCommand(*command)) co_await _round->CheckAndDispatchAsync(command);
}

// Returns null if the space can't be daubed. Shows a message if its number hasn't been called.
Ref<ISimCommand> Daubing::CreateDaubCommand(const CardModel& card, const CardSpaceModel& space, bool isUser) {
    const auto sim = _round->Sim();
    if (!sim || _round->HasEnded()) return nullptr;
    const Ref<SpaceData> data = card.CardData->GetSpace(space.Index);
    if (data->IsDaubed() || data->FreeSpace()) return nullptr;
    if (Cheat)
        if (const auto cheat = Cheat(card, space)) return *cheat;
    if (!sim->RoomSim()->WasBallCalled(sim->RoomSim()->CommandTime(), data->Value())) {
        _round->Trigger("play_misdaub_animation",
                        FailDaubParam{card.CardIndex->Value(), data->Value(), isUser, Translated("Not Called!")});
        return nullptr;
    }
    const auto command = New<Vintrel::Sim::ZidorSim::DaubSpaceCmd>();
    command->CardIndex = card.CardIndex->Value();
    command->Index = space.Index;
    command->Powerup = data->Powerup();
    return command;
}

void Daubing::OnDaubedSpace(const DaubedSpaceEvent& daub) {
    _pendingDaubs.push_back(daub);
    // Daubs created by a powerup on the card are held until the powerup's animation places them, unless the powerup has
    // a separate delay for each daub.
    const auto powerup = daub.FromPowerup._powerupProto.Proto();
    const bool isHeld =
        powerup && daub.FromPowerup.IsFromDaub() && !PowerupManager::KindOf(powerup->Behavior).delaysDaubs;
    if (isHeld)
        _heldDaubs.push_back(daub);
    else
        RoundContext::Run(AnimateDaub(daub));
    if (_round->IsSingle()) _items->Reveal(daub);
}

Task<> Daubing::AnimateDaub(DaubedSpaceEvent daub) {
    const auto sim = _round->Sim();
    if (!daub.IsUserDaub) {
        const float delay = daub.AnimationData ? daub.AnimationData->DelayAnimTime : 0;
        co_await _round->Sequencer->ScaledDelay(delay > 0 ? static_cast<int32_t>(std::lround(delay * 1000))
                                                          : _random.Range(10, 199)); // spreads out simultaneous daubs
        if (_round->Sim() != sim) co_return;
    }
    const auto space = _round->GetSpaceModel(daub.CardIndex, daub.Number);
    if (!space) co_return FinishDaub(daub);
    if (_round->IsSingle()) space->RevealSpace();
    _round->Trigger("play_daub_animation", daub);
}

void Daubing::OnPowerupPlaceNextDaub(const PowerupDaubSourceParam& source) { PlaceDaubs(source.Source, 1); }

void Daubing::OnPowerupPlaceDaubs(const PowerupDaubSourceParam& source) { PlaceDaubs(source.Source); }

void Daubing::PlaceDaubs(const PowerupDaubSource& source, size_t max) {
    std::vector<DaubedSpaceEvent> placed;
    std::erase_if(_heldDaubs, [&](const DaubedSpaceEvent& daub) {
        if (placed.size() == max || daub.FromPowerup != source) return false;
        placed.push_back(daub);
        return true;
    });
    for (const DaubedSpaceEvent& daub : placed) RoundContext::Run(AnimateDaub(daub));
}

void Daubing::FinishDaub(const DaubedSpaceEvent& animated) {
    const auto pending = std::ranges::find_if(_pendingDaubs, [&](const DaubedSpaceEvent& daub) {
        return daub.CardIndex == animated.CardIndex && daub.Number == animated.Number;
    });
    if (pending == _pendingDaubs.end()) return;
    const DaubedSpaceEvent daub = std::move(*pending);
    _pendingDaubs.erase(pending);

    const auto space = _round->GetSpaceModel(daub.CardIndex, daub.Number);
    if (!space) return;
    space->IsDaubed->Set(true);
    space->IsShowingDaubHint->Set(false);
    space->IsPowerballed->Set(daub.IsPowerball);
    if (daub.AddedPowerupEnergy) {
        _round->Trigger("show_powerup_energy_doobers", CardSpaceParam{daub.CardIndex, daub.Number});
        _powerups->Refresh(false);
    }
    // If no scene animates the powerup, its daubs are placed immediately.
    if ((daub.Powerup || daub.SubSymbolPowerup) &&
        !_round->Trigger("active_board_powerup", ActivatePowerupParam{daub.CardIndex, daub.Number}))
        PlaceDaubs({daub.CardIndex, daub.Number, daub.Powerup});
    if (_round->IsSingle()) _items->ShowRevealed(daub);
}

Task<> Daubing::WaitForPendingDaubAnimations() {
    if (!co_await _round->WaitUntil([this] { return _pendingDaubs.empty(); }, TimeSpan::FromSeconds(cLongestDaubWait)))
        QzLogger::LogError("ZidorRoomDataProvider", "Waited longer than {0} seconds for pending daub animations!",
                           cLongestDaubWait);
}

} // namespace Brackwen::Client
