#include "features/room/RoomPowerups.h"

#include "core/events/Publish.h"

#include "game/EventDomains.h"
#include "game/zidor/round/RoundCommands.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::PowerupManager;

static constexpr const char* cButtonId = "powerup_button"; // identifies the button for tap tips and flyoffs

// Duration of the energy's flight to the meter, and of the meter's animation after that.
static constexpr TimeSpan cEnergyFlight = TimeSpan::FromMilliseconds(400);
static constexpr TimeSpan cEnergyFill = TimeSpan::FromMilliseconds(300);

void RoomPowerups::Listen() {
    const auto& round = Sim::SimEventDomains::ZidorSim();
    _subscriber.SubscribeGlobal(round, {this, &RoomPowerups::OnPowerupActivated});
    _subscriber.SubscribeGlobal(round, {this, &RoomPowerups::OnNextPowerup});
    _subscriber.SubscribeGlobal(round, {this, &RoomPowerups::OnPowerupAddedToSpace});
    _subscriber.SubscribeGlobal(round, {this, &RoomPowerups::OnPowerupRemovedFromSpace});
    _actions.On(_round->Actions, this,
                {{"activate_powerup", &RoomPowerups::OnActivatePowerup},
                 {"show_powerup_tap_tip", &RoomPowerups::OnShowPowerupTaptip},
                 {"spawn_board_powerup", &RoomPowerups::OnSpawnBoardPowerup}});
}

void RoomPowerups::Update() {
    UpdateCooldown();
    UpdateEnergyMeter();
}

void RoomPowerups::SetUp(const ZidorSim& sim) {
    const auto& powerups = *sim.PowerupManager();
    const auto next = powerups.NextPowerup();
    _round->PowerupName->Set(next ? TextOf(next->FriendlyName) : std::string());
    SetState(next ? PowerupState::Charging : PowerupState::Disabled);
    StopEnergyMeter();
    _round->PowerupEnergy->Set(0);
    _round->PowerupEnergyCount->Set(0);
    _round->EnergyToUsePowerupCount->Set(powerups.EnergyToUsePowerup());
    _round->PowerupCooldown->Set(0);
    _round->IsBonusPowerup->Set(false);
    _round->ShowPowerupCTA->Set(false);
    _suggestsPowerup = sim.PlayedGames() == 0;
    ShowComingPowerups(powerups);
}

void RoomPowerups::SetState(PowerupState state) {
    _round->PowerupButtonState->Set(static_cast<int32_t>(state));
    _round->Audio->PostEvent(state == PowerupState::Ready ? "Play_ui_bonus_idle" : "Stop_ui_bonus_idle");
}

void RoomPowerups::ShowComingPowerups(const PowerupManager& powerups) {
    ArrayModel::Elements cards;
    const auto& owned = powerups.OwnedPowerups();
    for (auto i = static_cast<size_t>(powerups.CurrentPowerupIndex()); i < owned.size(); ++i)
        cards.push_back(New<PowerupCardModel>(owned[i].Proto()));
    _round->PowerupCards->Clear();
    _round->PowerupCards->AddRange(cards);
}

RoomPowerups::PowerupState RoomPowerups::NextPowerupState(const PowerupManager& powerups) const {
    const auto state = static_cast<PowerupState>(_round->PowerupButtonState->Value());
    if (!powerups.NextPowerup()) return PowerupState::Completed;
    if (powerups.GetCooldownTimeRemaining() > TimeSpan::Zero) return PowerupState::Cooldown;
    if (state == PowerupState::Disabled || state == PowerupState::Completed) return state;
    return powerups.PowerupEnergy() >= powerups.EnergyToUsePowerup() ? PowerupState::Ready : PowerupState::Charging;
}

void RoomPowerups::Refresh(bool instant) {
    const auto sim = _round->Sim();
    if (!sim) return;
    const PowerupManager& powerups = *sim->PowerupManager();
    const auto next = powerups.NextPowerup();
    if (next) {
        _round->PowerupName->Set(TextOf(next->FriendlyName));
        ShowComingPowerups(powerups);
    }
    const PowerupState state = NextPowerupState(powerups);
    const auto before = static_cast<PowerupState>(_round->PowerupButtonState->Value());
    if (before == PowerupState::Cooldown && state != before && state != PowerupState::Completed)
        _round->Audio->PostEvent("Play_ui_bonus_counter_stop");
    if (state != before) SetState(state);

    if (instant || state != PowerupState::Charging) StopEnergyMeter();
    if (state == PowerupState::Charging) {
        const float fill =
            static_cast<float>(powerups.PowerupEnergy()) / static_cast<float>(powerups.EnergyToUsePowerup());
        _flyingEnergy.emplace_back(_round->Clock->Elapsed() + (instant ? -cEnergyFill : cEnergyFlight), fill);
        UpdateEnergyMeter();
    }

    if (state == PowerupState::Ready) {
        PublishGlobal(Sim::ClientEventDomains::Presentation(), PowerupReadyEvent{next});
        _round->ShowPowerupCTA->Set(_suggestsPowerup);
    } else if (_round->ShowPowerupCTA->Value()) {
        _suggestsPowerup = false;
        _round->ShowPowerupCTA->Set(false);
    }
}

void RoomPowerups::StopEnergyMeter() {
    _flyingEnergy.clear();
    _energyFill.reset();
}

// The next daub's energy may arrive while the meter is still being filled.
void RoomPowerups::UpdateEnergyMeter() {
    const TimeSpan now = _round->Clock->Elapsed();
    for (; !_flyingEnergy.empty() && _flyingEnergy.front().first <= now; _flyingEnergy.pop_front()) {
        const auto& [arrival, fill] = _flyingEnergy.front();
        _energyFill = EnergyFill{arrival, _round->PowerupEnergy->Value(), fill};
    }
    if (!_energyFill) return;
    const auto& [start, from, to] = *_energyFill;
    const double passed = (now - start).TotalSeconds() / cEnergyFill.TotalSeconds();
    const auto remaining = static_cast<float>(1 - std::min(passed, 1.0));
    _round->PowerupEnergy->Set(to + (from - to) * remaining * remaining); // quadratic ease-out
    if (remaining > 0) return;
    _energyFill.reset();
    _round->PowerupEnergyCount->Set(_round->Sim()->PowerupManager()->PowerupEnergy());
}

void RoomPowerups::UpdateCooldown() {
    if (_round->PowerupButtonState->Value() != static_cast<int32_t>(PowerupState::Cooldown)) return;
    const TimeSpan remaining = _round->Sim()->PowerupManager()->GetCooldownTimeRemaining();
    const auto cooldowns = _round->ProtoRoom->PowerupCooldowns();
    const TimeSpan* cooldown = cooldowns.Find(_round->MyCardCount->Value());
    _round->PowerupCooldown->Set(
        cooldown && *cooldown > TimeSpan::Zero
            ? static_cast<float>(std::clamp(remaining.TotalSeconds() / cooldown->TotalSeconds(), 0.0, 1.0))
            : 0);
    if (remaining <= TimeSpan::Zero) Refresh(true);
}

void RoomPowerups::OnActivatePowerup() {
    if (_round->HasEnded()) return;
    RoundContext::Run(_round->CheckAndDispatchAsync(New<Vintrel::Sim::ZidorSim::ActivatePowerupCmd>()));
}

void RoomPowerups::OnPowerupActivated(const Vintrel::Sim::ZidorSim::PowerupActivatedEvent& activated) {
    const auto sim = _round->Sim();
    if (!sim) return;
    _round->IsBonusPowerup->Set(sim->PowerupManager()->IsBonusPowerup());
    _round->UsedPowerupCard->Set(activated.PowerupUsed);
    const std::string message = activated.PowerupUsed ? TextOf(activated.PowerupUsed->ActivateFlyoff) : std::string();
    if (!message.empty())
        _round->Trigger("trigger_flyoff",
                        TriggerFlyoffParam{.SourceId = cButtonId,
                                           .Data = {.Text = message, .Color = {240 / 255.0f, 1, 1, 1}, .Scale = 0.9f}});
    SetState(PowerupState::Cooldown);
    Refresh(true);
}

void RoomPowerups::OnPowerupAddedToSpace(const Vintrel::Sim::ZidorSim::PowerupAddedToSpaceEvent& added) {
    if (added.IsPrePlaced) return;
    const SpawnPowerupParam powerup{added.CardIndex, added.Number, added.PowerupAdded.Proto(), added.OrderIndex};
    // The card shows the powerup flying to its space, then triggers "spawn_board_powerup". If no card handles the
    // action, the powerup appears on the space immediately.
    if (!_round->Trigger("show_powerup_to_space_doobers", powerup)) OnSpawnBoardPowerup(powerup);
}

void RoomPowerups::OnSpawnBoardPowerup(const SpawnPowerupParam& placed) {
    if (const auto space = _round->GetSpaceModel(placed.CardIndex, placed.Number)) space->SetPowerup(placed.Powerup);
}

void RoomPowerups::OnPowerupRemovedFromSpace(const Vintrel::Sim::ZidorSim::PowerupRemovedFromSpaceEvent& removed) {
    if (const auto space = _round->GetSpaceModel(removed.CardIndex, removed.Number)) space->SetPowerup(nullptr);
    _round->Trigger("remove_board_powerup",
                    SpawnPowerupParam{removed.CardIndex, removed.Number, nullptr, removed.OrderIndex});
}

void RoomPowerups::OnShowPowerupTaptip() {
    const auto sim = _round->Sim();
    const auto next = sim ? sim->PowerupManager()->NextPowerup() : nullptr;
    if (!next) return;
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = TextOf(next->FriendlyName);
    tip->Message = TextOf(next->FriendlyDescription);
    _round->Panels.Lock()->ActivateTapTip(cButtonId, tip);
}

} // namespace Brackwen::Client
