// The button of the powerups: daubs charge it, a tap activates the next one, and then it has to cool down.
#include "core/events/Publish.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/EventDomains.h"
#include "game/zidor/round/RoundCommands.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::PowerupManager;

// The meter moves when the energy that flies there has arrived.
static constexpr TimeSpan cEnergyFlight = TimeSpan::FromMilliseconds(400);
static constexpr TimeSpan cEnergyFill = TimeSpan::FromMilliseconds(300);

void ZidorRoomDataProvider::SetPowerupState(PowerupState state) {
    PowerupButtonState->Set(static_cast<int32_t>(state));
    _audio->PostEvent(state == PowerupState::Ready ? "Play_ui_bonus_idle" : "Stop_ui_bonus_idle");
}

void ZidorRoomDataProvider::ShowComingPowerups(const PowerupManager& powerups) {
    ArrayModel::Elements cards;
    const auto& owned = powerups.OwnedPowerups();
    for (auto i = static_cast<size_t>(powerups.CurrentPowerupIndex()); i < owned.size(); ++i)
        cards.push_back(New<PowerupCardModel>(owned[i].Proto()));
    PowerupCards->Clear();
    PowerupCards->AddRange(cards);
}

ZidorRoomDataProvider::PowerupState ZidorRoomDataProvider::NextPowerupState(const PowerupManager& powerups) const {
    const auto state = static_cast<PowerupState>(PowerupButtonState->Value());
    if (!powerups.NextPowerup()) return PowerupState::Completed;
    if (powerups.GetCooldownTimeRemaining() > TimeSpan::Zero) return PowerupState::Cooldown;
    if (state == PowerupState::Disabled || state == PowerupState::Completed) return state;
    return powerups.PowerupEnergy() >= powerups.EnergyToUsePowerup() ? PowerupState::Ready : PowerupState::Charging;
}

void ZidorRoomDataProvider::UpdatePowerupState(bool instant) {
    const auto sim = Sim();
    if (!sim) return;
    const PowerupManager& powerups = *sim->PowerupManager();
    const auto next = powerups.NextPowerup();
    if (next) {
        PowerupName->Set(TextOf(next->FriendlyName));
        ShowComingPowerups(powerups);
    }
    const PowerupState state = NextPowerupState(powerups);
    const auto before = static_cast<PowerupState>(PowerupButtonState->Value());
    if (before == PowerupState::Cooldown && state != before) _audio->PostEvent("Play_ui_bonus_counter_stop");
    if (state != before) SetPowerupState(state);

    _energyFill.reset();
    if (state == PowerupState::Charging) {
        const float fill =
            static_cast<float>(powerups.PowerupEnergy()) / static_cast<float>(powerups.EnergyToUsePowerup());
        const TimeSpan start = _clock->Elapsed() + (instant ? -cEnergyFill : cEnergyFlight);
        _energyFill = EnergyFill{start, PowerupEnergy->Value(), fill};
        UpdateEnergyMeter();
    }

    if (state == PowerupState::Ready) {
        PublishGlobal(Sim::ClientEventDomains::Presentation(), PowerupReadyEvent{next});
        ShowPowerupCTA->Set(_suggestsPowerup);
    } else if (ShowPowerupCTA->Value()) {
        _suggestsPowerup = false;
        ShowPowerupCTA->Set(false);
    }
}

void ZidorRoomDataProvider::UpdateEnergyMeter() {
    if (!_energyFill) return;
    const auto& [start, from, to] = *_energyFill;
    const double passed = (_clock->Elapsed() - start).TotalSeconds() / cEnergyFill.TotalSeconds();
    if (passed < 0) return;
    const auto left = static_cast<float>(1 - std::min(passed, 1.0));
    PowerupEnergy->Set(to + (from - to) * left * left); // fast at first
    if (left > 0) return;
    _energyFill.reset();
    PowerupEnergyCount->Set(Sim()->PowerupManager()->PowerupEnergy());
}

void ZidorRoomDataProvider::UpdateCooldown() {
    if (PowerupButtonState->Value() != static_cast<int32_t>(PowerupState::Cooldown)) return;
    const TimeSpan left = Sim()->PowerupManager()->GetCooldownTimeRemaining();
    const auto whole = _protoRoom->PowerupCooldowns();
    const TimeSpan* cooldown = whole.Find(MyCardCount->Value());
    PowerupCooldown->Set(cooldown && *cooldown > TimeSpan::Zero
                             ? static_cast<float>(std::clamp(left.TotalSeconds() / cooldown->TotalSeconds(), 0.0, 1.0))
                             : 0);
    if (left <= TimeSpan::Zero) UpdatePowerupState(true);
}

void ZidorRoomDataProvider::OnActivatePowerup() {
    Run(CheckAndDispatchAsync(New<Vintrel::Sim::ZidorSim::ActivatePowerupCmd>()));
}

void ZidorRoomDataProvider::OnPowerupActivated(const Vintrel::Sim::ZidorSim::PowerupActivatedEvent& activated) {
    const auto sim = Sim();
    if (!sim) return;
    IsBonusPowerup->Set(sim->PowerupManager()->IsBonusPowerup());
    UsedPowerupCard->Set(activated.PowerupUsed);
    const std::string message = activated.PowerupUsed ? TextOf(activated.PowerupUsed->ActivateFlyoff) : std::string();
    if (!message.empty())
        _actionRegistry->TryTriggerAction(
            "trigger_flyoff",
            TriggerFlyoffParam{.SourceId = POWERUP_BUTTON_TAP_TIP_ID,
                               .Data = {.Text = message, .Color = {240 / 255.0f, 1, 1, 1}, .Scale = 0.9f}});
    SetPowerupState(PowerupState::Cooldown);
    UpdatePowerupState(true);
}

void ZidorRoomDataProvider::OnPowerupAddedToSpace(const Vintrel::Sim::ZidorSim::PowerupAddedToSpaceEvent& added) {
    if (added.IsPrePlaced) return;
    const SpawnPowerupParam powerup{added.CardIndex, added.Number, added.PowerupAdded.Proto(), added.OrderIndex};
    // The card flies it there, and then asks for "spawn_board_powerup". Without a card to see it is there at once.
    if (!_actionRegistry->TryTriggerAction("show_powerup_to_space_doobers", powerup)) OnSpawnBoardPowerup(powerup);
}

void ZidorRoomDataProvider::OnSpawnBoardPowerup(const SpawnPowerupParam& placed) {
    if (const auto space = GetSpaceModel(placed.CardIndex, placed.Number)) space->SetPowerup(placed.Powerup);
}

void ZidorRoomDataProvider::OnPowerupRemovedFromSpace(
    const Vintrel::Sim::ZidorSim::PowerupRemovedFromSpaceEvent& removed) {
    if (const auto space = GetSpaceModel(removed.CardIndex, removed.Number)) space->SetPowerup(nullptr);
    Trigger("remove_board_powerup", SpawnPowerupParam{removed.CardIndex, removed.Number, nullptr, removed.OrderIndex});
}

void ZidorRoomDataProvider::OnPowerupPlaceNextDaub(const PowerupDaubSourceParam& source) {
    PlaceDaubs(source.Source, 1);
}

void ZidorRoomDataProvider::OnPowerupPlaceDaubs(const PowerupDaubSourceParam& source) { PlaceDaubs(source.Source); }

void ZidorRoomDataProvider::PlaceDaubs(const PowerupDaubSource& source, size_t most) {
    std::vector<DaubedSpaceEvent> placed;
    std::erase_if(_heldDaubs, [&](const DaubedSpaceEvent& daub) {
        if (placed.size() == most || daub.FromPowerup != source) return false;
        placed.push_back(daub);
        return true;
    });
    for (const DaubedSpaceEvent& daub : placed) Run(AnimateDaub(daub));
}

void ZidorRoomDataProvider::OnShowPowerupTaptip() {
    const auto sim = Sim();
    const auto next = sim ? sim->PowerupManager()->NextPowerup() : nullptr;
    if (!next) return;
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = TextOf(next->FriendlyName);
    tip->Message = TextOf(next->FriendlyDescription);
    _panels.Lock()->ActivateTapTip(POWERUP_BUTTON_TAP_TIP_ID, tip);
}

} // namespace Brackwen::Client
