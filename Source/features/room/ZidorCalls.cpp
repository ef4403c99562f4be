// Who has a bingo or a jackpot, and how many bingos are left.
#include "content/compiler/InterpolatedLocString.h"
#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/HardCodedStrings.h"
#include "game/zidor/round/RoundCommands.h"
#include "runtime/tasks/Delay.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::PlayerCalledZidorEvent;

static constexpr TimeSpan cConfirmationTimeout = TimeSpan::FromSeconds(5);

// In a room that is somewhere else, a bingo counts when both say so: the player's simulation and the room.
void ZidorRoomDataProvider::OnLocalPlayerCalledZidor(const LocalPlayerCalledZidorEvent& call) {
    const auto sim = Sim();
    if (!sim) return;
    if (sim->LocalClient() && std::erase_if(_unconfirmedCalls, [&](const UnconfirmedCall& first) {
                                  return first.cardIndex == call.CardIndex && first.pattern == call.Zidor;
                              }) == 0) {
        _unconfirmedCalls.push_back({call.CardIndex, call.Zidor, _clock->Elapsed()});
        return;
    }
    Run(ShowZidor(call));
}

void ZidorRoomDataProvider::ReportUnconfirmedCalls() {
    std::string lost;
    std::erase_if(_unconfirmedCalls, [&](const UnconfirmedCall& call) {
        const TimeSpan age = _clock->Elapsed() - call.time;
        if (age <= cConfirmationTimeout) return false;
        lost += Format("{0:F1} s ago - Card {1}, Zidor {2:X7}\n", age.TotalSeconds(), call.cardIndex,
                       call.pattern ? call.pattern->DaubPattern : 0u);
        return true;
    });
    if (lost.empty()) return;
    const std::string message = "ZIDOR MULTIPLAYER local player called bingo events timed out\n" + lost;
    QzLogger::LogError("ZidorRoomDataProvider", "{0}", message);
    if (_telemetry) _telemetry->DesyncDetected(message);
}

Task<> ZidorRoomDataProvider::ShowZidor(LocalPlayerCalledZidorEvent call) {
    const auto sim = Sim();
    if (IsSingle()) ++_zidorEffects; // the round's end waits for it
    co_await WaitForPendingDaubAnimations();
    const auto card = GetCard(call.CardIndex);
    if (Sim() != sim || !card) co_return;
    if (const auto pattern = IsSingle() ? nullptr : call.Zidor.Proto())
        for (const Ref<ModelBase>& each : card->Spaces->Items())
            if (const auto space = each.Cast<CardSpaceModel>(); pattern->Covers(space->Index))
                space->IsZidor->Set(true);
    if (card->IsSingleCard->Value())
        for (const Ref<ModelBase>& space : card->Spaces->Items())
            space.Cast<CardSpaceModel>()->IsShowingMiniSpace->Set(false);
    PlayZidorCountdownSound(BingosRemaining->Value());
    if (_telemetry) _telemetry->CalledZidor(call.CardIndex, call.TotalBingosOnCard);
    Trigger("play_zidor_animation", ZidorCallParam{call.CardIndex, call.TotalBingosOnCard});

    if (call.TotalBingosOnCard >= _misc->ZidorCountPerMatchSendRate) {
        static constexpr std::pair<int32_t, const char*> cReasons[] = {
            {1, "Got Zidor"}, {2, "Got Double Zidor"}, {3, "Got Triple Zidor"}, {13, "Got Blackout Zidor"}};
        const auto* reason =
            std::ranges::find(cReasons, call.TotalBingosOnCard, &std::pair<int32_t, const char*>::first);
        CheckToShowRateUsPopup(reason != std::end(cReasons) ? reason->second : "Got Bingotacular");
    }
    card->AvailableZidor->Set(card->CardData->CardState() == ZidorCardData::ECardState::Open);
    if (IsSingle()) co_await EndIfAllCardsAreLocked(sim);
}

// In rooms that hide items, a card is locked with its bingo.
Task<> ZidorRoomDataProvider::EndIfAllCardsAreLocked(Ref<ZidorSim> sim) {
    const auto isLocked = [](const Ref<ZidorCardData>& card) {
        return card->CardState() == ZidorCardData::ECardState::Locked;
    };
    if (!_roundOverReason.empty() || !std::ranges::all_of(sim->GetZidorCards(), isLocked)) co_return;
    Run(CheckAndDispatchAsync(New<Vintrel::Sim::ZidorSim::ExitGameCmd>()));
    const auto& room = sim->RoomSim();
    co_await Delay(*_clock, std::clamp(room->GetTimeToTarget(room->RoundEndTime()), TimeSpan::FromMilliseconds(100),
                                       TimeSpan::FromSeconds(1)));
    if (Sim() == sim && _roundOverReason.empty())
        ZidorRoundEnded(false, "All cards has been bingo, bingo game will be end immediately");
}

void ZidorRoomDataProvider::OnPlayerCalledZidor(const PlayerCalledZidorEvent& call) {
    const auto sim = Sim();
    if (!sim) return;
    UpdateBingosRemaining(call.RemainingBingos, call.TotalBingos);
    if (call.QzID == sim->QzID())
        PlayZidorCountdownSound(call.RemainingBingos);
    else
        Run(ShowOpponent(call));
}

Task<> ZidorRoomDataProvider::ShowOpponent(PlayerCalledZidorEvent call) {
    Ref<SocialPlayerProfile> profile;
    if (_players) profile = co_await _players->FindProfile(call.QzID);
    const bool isKnown = static_cast<bool>(profile);
    if (!profile) {
        profile = New<SocialPlayerProfile>(call.QzID);
        profile->Name = call.PlayerName;
    }
    Trigger("opponent_called_zidor", OpponentZidorCallParam{profile, true, isKnown});
    PlayZidorCountdownSound(call.RemainingBingos);
}

void ZidorRoomDataProvider::OnOpponentCalledZidor(const OpponentZidorCallParam& call) {
    OpponentZidorCall->PlayerName->Set(call.Profile->Name);
    OpponentZidorCall->Portrait->Set(*call.Profile, *_protoResolver);
    OpponentZidorCall->ShowAvatar->Set(call.ShowAvatar);
}

void ZidorRoomDataProvider::OnPlayersUpdated(const Vintrel::Sim::ZidorSim::PlayersUpdatedEvent& players) {
    TotalPlayerCount->Set(std::to_string(players.PlayerCount));
    TotalCardCount->Set(std::to_string(players.PlayerCardCount));
    UpdateBingosRemaining(players.RemainingBingos, players.TotalBingos);
    CardsLabel->Set(Format("{0}/{1} Cards", players.PlayerCount, players.PlayerCardCount));
}

void ZidorRoomDataProvider::OnLocalPlayerCalledJackpot(const LocalPlayerCalledJackpotEvent& call) {
    if (Sim()) Run(ShowJackpot(call));
}

Task<> ZidorRoomDataProvider::ShowJackpot(LocalPlayerCalledJackpotEvent call) {
    const auto sim = Sim();
    co_await WaitForPendingDaubAnimations();
    const auto card = GetCard(call.CardIndex);
    const auto pattern = call.Pattern.Proto();
    if (Sim() != sim || !card || !pattern) co_return;
    card->CalledJackpot->Set(true);
    for (const Ref<ModelBase>& each : card->Spaces->Items())
        if (const auto space = each.Cast<CardSpaceModel>(); pattern->Covers(space->Index)) space->IsJackpot->Set(true);
    if (_telemetry) _telemetry->CalledJackpot(call);
    Trigger("play_jackpot_animation", ZidorCallParam{call.CardIndex, 0});
    for (const Ref<ModelBase>& each : Jackpots->Items()) {
        const auto jackpot = each.Cast<JackpotDisplayModel>();
        if (jackpot->ZidorJackpot->JackpotPattern != call.Pattern) continue;
        jackpot->IsAnimating->Set(false); // it plays anew
        jackpot->IsAnimating->Set(true);
    }
    CheckToShowRateUsPopup(Format("Got jackpot at card index {0}", call.CardIndex));
}

void ZidorRoomDataProvider::OnShowJackpotTaptip(const Value& params) {
    const auto id = ModelParam<StringModel>(params, 0);
    const auto amount = ModelParam<IntModel>(params, 1);
    if (!id || !amount) return;
    const auto text = [this](int32_t protoID) {
        return _protoResolver->GetByID<InterpolatedLocString>(protoID)->Evaluate();
    };
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = TextOf(text(HardCodedProtoIDs::Strings::JackpotTaptipTitle));
    tip->Message = TextOf(text(HardCodedProtoIDs::Strings::JackpotTaptipMessage)->Format(amount->Value()));
    _panels.Lock()->ActivateTapTip(id->Value(), tip);
}

void ZidorRoomDataProvider::UpdateBingosRemaining(int32_t remaining, int32_t total) {
    BingosRemaining->Set(std::max(remaining, 0));
    const auto room = Room();
    if (remaining < 1 && _roundOverReason.empty() && room && room->IsRoundOver())
        ZidorRoundEnded(false, "UpdateBingosRemaining() reached 0");

    const float percent = total < 1 ? 0 : static_cast<float>(remaining) * 100 / static_cast<float>(total);
    _audio->SetGameParameter("Match_NumberOfBingosRemaining", static_cast<float>(remaining));
    _audio->SetGameParameter("Match_PercentBingosRemaining", percent);
    if (percent <= 0) return;
    if (percent <= 50) _audio->SetSwitch("ambience_crowd_chatter", percent <= 24 ? "excitement_03" : "excitement_02");
    Trigger("update_zidor_remaining", remaining);
}

void ZidorRoomDataProvider::PlayZidorCountdownSound(int32_t remaining) {
    _audio->PostEvent(remaining == 0  ? "Play_ui_zidor_countdown_end"
                      : remaining > 9 ? "Play_ui_zidor_countdown_start"
                                      : "Play_ui_zidor_countdown_climb");
}

void ZidorRoomDataProvider::CheckToShowRateUsPopup(const std::string& reason) {
    if (!IsScriptedGame->Value() && _rateUsManager) _rateUsManager->SetAppReviewReadyState(reason);
}

} // namespace Brackwen::Client
