#include "features/room/BingoCalls.h"

#include "content/compiler/InterpolatedLocString.h"
#include "core/localization/Translated.h"
#include "features/ModelParam.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/player/Player.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/zidor/round/RoundCommands.h"
#include "runtime/tasks/Delay.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::PlayerCalledZidorEvent;

static constexpr TimeSpan cConfirmationTimeout = TimeSpan::FromSeconds(5);
// Durations of the banners, with a short pause.
static constexpr TimeSpan cBingo = TimeSpan::FromSeconds(2.2), cJackpot = TimeSpan::FromSeconds(2.6);

// Logs the event, so that the log sent with "desync detected" shows which events were received and which are missing.
template<class Event> static void LogReceived(const Event&) {
    QzLogger::LogVerbose("Zidor", "ZidorRoomDataProvider received event {0}", TypeOf<Event>().Name());
}

void BingoCalls::Listen() {
    using Self = BingoCalls;
    const auto& round = Sim::SimEventDomains::ZidorSim();
    _subscriber.SubscribeGlobal(round, {this, &Self::OnLocalPlayerCalledZidor});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnPlayerCalledZidor});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnPlayersUpdated});
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &Self::OnLocalPlayerCalledJackpot});
    _actions.On(_round->Actions, this,
                {{"opponent_called_zidor", &Self::OnOpponentCalledZidor},
                 {"opponent_call_animation_finished", [](Self&) {}}, // rooms may trigger this action; nothing to do
                 {"show_jackpot_tap_tip", &Self::OnShowJackpotTaptip}});
}

void BingoCalls::Update() {
    _round->Service->Update([this](const LocalPlayerCalledZidorEvent& call) { OnLocalPlayerCalledZidor(call); });
    ReportUnconfirmedCalls();
}

// If the room is hosted on a server, a bingo is shown only after both the player's simulation and the room have
// reported it.
void BingoCalls::OnLocalPlayerCalledZidor(const LocalPlayerCalledZidorEvent& call) {
    LogReceived(call);
    const auto sim = _round->Sim();
    if (!sim) return;
    if (sim->LocalClient() && std::erase_if(_unconfirmedCalls, [&](const UnconfirmedCall& first) {
                                  return first.cardIndex == call.CardIndex && first.pattern == call.Zidor;
                              }) == 0) {
        _unconfirmedCalls.push_back({call.CardIndex, call.Zidor, _round->Clock->Elapsed()});
        return;
    }
    RoundContext::Run(_celebrations.emplace_back(ShowZidor(call)));
}

void BingoCalls::ReportUnconfirmedCalls() {
    std::string lost;
    std::erase_if(_unconfirmedCalls, [&](const UnconfirmedCall& call) {
        const TimeSpan age = _round->Clock->Elapsed() - call.time;
        if (age <= cConfirmationTimeout) return false;
        lost += Format("{0:F1} s ago - Card {1}, Zidor {2:X7}\n", age.TotalSeconds(), call.cardIndex,
                       call.pattern ? call.pattern->DaubPattern : 0u);
        return true;
    });
    if (lost.empty()) return;
    if (!_round->Exceptions) return;
    _round->Exceptions->SendDebugLog("desync detected");
    const InvalidOperationException failure("ZIDOR MULTIPLAYER local player called bingo events timed out\n" + lost);
    _round->Exceptions->HandleException(std::make_exception_ptr(failure), ExceptionPresentation::Minor);
}

Task<> BingoCalls::ShowZidor(LocalPlayerCalledZidorEvent call) {
    const auto sim = _round->Sim();
    // In rooms with hidden items, the bingo for finding the required items has no pattern and locks the card. Bingos
    // from powerups have a pattern.
    const bool isItemBingo = _round->IsSingle() && !call.Zidor.HasValue();
    if (isItemBingo) _items->AddBingoEffect(); // delays the end of the round
    co_await _daubs->WaitForPendingDaubAnimations();
    const auto card = _round->GetCard(call.CardIndex);
    // If the bingo has ended the round, the round's simulation may no longer be hosted.
    const auto hosted = _round->Sim();
    if (!card || (hosted != sim && (hosted || !isItemBingo))) co_return;
    if (const auto pattern = _round->IsSingle() ? nullptr : call.Zidor.Proto())
        for (const Ref<ModelBase>& each : card->Spaces->Items())
            if (const auto space = each.Cast<CardSpaceModel>(); pattern->Covers(space->Index))
                space->IsZidor->Set(true);
    if (isItemBingo)
        for (const Ref<ModelBase>& space : card->Spaces->Items())
            space.Cast<CardSpaceModel>()->IsShowingMiniSpace->Set(false);
    PlayZidorCountdownSound(_round->BingosRemaining->Value());
    if (const auto player = _round->Player->Sim())
        BrackwenTelemetry::Emit(
            player->TelemetryReceiver(), TelemetryType::DebugLog,
            {{"message", Format("CallZidor - OnLocalPlayerCalledZidorEvent - CardIndex: {0} - TotalBingosOnCard: {1}",
                                call.CardIndex, call.TotalBingosOnCard)},
             {"qzid", std::to_string(player->Player()->QzID())}});
    Celebrate(cBingo);
    _round->Trigger("play_zidor_animation", ZidorCallParam{call.CardIndex, call.TotalBingosOnCard});

    if (call.TotalBingosOnCard >= _round->Misc->ZidorCountPerMatchSendRate) {
        static constexpr std::pair<int32_t, const char*> cReasons[] = {
            {1, "Got Zidor"}, {2, "Got Double Zidor"}, {3, "Got Triple Zidor"}, {13, "Got Blackout Zidor"}};
        const auto* reason =
            std::ranges::find(cReasons, call.TotalBingosOnCard, &std::pair<int32_t, const char*>::first);
        CheckToShowRateUsPopup(reason != std::end(cReasons) ? reason->second : "Got Bingotacular");
    }
    card->AvailableZidor->Set(card->CardData->CardState() == ZidorCardData::ECardState::Open);
    if (_round->IsSingle()) co_await EndIfAllCardsAreLocked(sim);
}

// Ends a round with hidden items once all cards are locked. A card is locked when its required items have been found.
Task<> BingoCalls::EndIfAllCardsAreLocked(Ref<ZidorSim> sim) {
    const auto isLocked = [](const Ref<ZidorCardData>& card) {
        return card->CardState() == ZidorCardData::ECardState::Locked;
    };
    if (_round->HasEnded() || !std::ranges::all_of(sim->GetZidorCards(), isLocked)) co_return;
    RoundContext::Run(_round->CheckAndDispatchAsync(New<Vintrel::Sim::ZidorSim::ExitGameCmd>()));
    const auto& room = sim->RoomSim();
    co_await Delay(*_round->Clock, std::clamp(room->GetTimeToTarget(room->RoundEndTime()),
                                              TimeSpan::FromMilliseconds(100), TimeSpan::FromSeconds(1)));
    if (_round->Sim() == sim && !_round->HasEnded())
        _round->End(false, "All cards has been bingo, bingo game will be end immediately");
}

void BingoCalls::OnPlayerCalledZidor(const PlayerCalledZidorEvent& call) {
    LogReceived(call);
    const auto sim = _round->Sim();
    if (!sim) return;
    if (call.QzID == sim->QzID()) Celebrate(cBingo);
    UpdateBingosRemaining(call.RemainingBingos, call.TotalBingos);
    if (call.QzID == sim->QzID())
        PlayZidorCountdownSound(call.RemainingBingos);
    else
        RoundContext::Run(ShowOpponent(call));
}

void BingoCalls::Celebrate(TimeSpan duration) { _celebrations.push_back(_round->Sequencer->ScaledDelay(duration)); }

bool BingoCalls::IsCelebrating() const { return !std::ranges::all_of(_celebrations, &Task<>::HasEnded); }

Task<> BingoCalls::ShowOpponent(PlayerCalledZidorEvent call) {
    const auto sim = _round->Sim();
    Ref<SocialPlayerProfile> profile;
    if (_round->People) profile = co_await _round->People->FindRival(call.QzID, call.PlayerName);
    if (_round->Sim() != sim) co_return;
    const bool isKnown = static_cast<bool>(profile);
    if (!profile) {
        profile = New<SocialPlayerProfile>(call.QzID);
        profile->Name = call.PlayerName;
    }
    _round->Trigger("opponent_called_zidor", OpponentZidorCallParam{profile, true, isKnown});
    PlayZidorCountdownSound(call.RemainingBingos);
}

void BingoCalls::OnOpponentCalledZidor(const OpponentZidorCallParam& call) {
    if (!call.Profile) return;
    _round->OpponentZidorCall->PlayerName->Set(call.Profile->Name);
    _round->OpponentZidorCall->Portrait->Set(*call.Profile, *_round->Content);
    _round->OpponentZidorCall->ShowAvatar->Set(call.ShowAvatar);
}

void BingoCalls::OnPlayersUpdated(const Vintrel::Sim::ZidorSim::PlayersUpdatedEvent& players) {
    LogReceived(players);
    _round->TotalPlayerCount->Set(std::to_string(players.PlayerCount));
    _round->TotalCardCount->Set(std::to_string(players.PlayerCardCount));
    UpdateBingosRemaining(players.RemainingBingos, players.TotalBingos);
    _round->CardsLabel->Set(Translated("{0}/{1} Cards", players.PlayerCount, players.PlayerCardCount));
}

void BingoCalls::OnLocalPlayerCalledJackpot(const LocalPlayerCalledJackpotEvent& call) {
    LogReceived(call);
    if (_round->Sim()) RoundContext::Run(_celebrations.emplace_back(ShowJackpot(call)));
}

Task<> BingoCalls::ShowJackpot(LocalPlayerCalledJackpotEvent call) {
    const auto sim = _round->Sim();
    co_await _daubs->WaitForPendingDaubAnimations();
    const auto card = _round->GetCard(call.CardIndex);
    const auto pattern = call.Pattern.Proto();
    if (_round->Sim() != sim || !card || !pattern) co_return;
    card->CalledJackpot->Set(true);
    for (const Ref<ModelBase>& each : card->Spaces->Items())
        if (const auto space = each.Cast<CardSpaceModel>(); pattern->Covers(space->Index)) space->IsJackpot->Set(true);
    // A daub may win two jackpots, which share a banner.
    const TimeSpan now = _round->Clock->Elapsed();
    if (now >= _jackpotEnd) _round->WonJackpots->Set(0);
    _jackpotEnd = now + cJackpot;
    Celebrate(cJackpot + cBingo); // a bingo of the same daub is celebrated after the jackpot
    _round->Trigger("play_jackpot_animation", ZidorCallParam{call.CardIndex, 0});
    for (const Ref<ModelBase>& each : _round->Jackpots->Items()) {
        const auto jackpot = each.Cast<JackpotDisplayModel>();
        if (jackpot->ZidorJackpot->JackpotPattern != call.Pattern) continue;
        jackpot->IsAnimating->Set(false); // restarts the animation if it is still playing
        jackpot->IsAnimating->Set(true);
        _round->WonJackpots->Set(_round->WonJackpots->Value() + jackpot->JackpotAwardAmount->Value());
    }
    CheckToShowRateUsPopup(Format("Got jackpot at card index {0}", call.CardIndex));
}

void BingoCalls::OnShowJackpotTaptip(const Value& params) {
    const auto id = ModelParam<StringModel>(params, 0);
    const auto amount = ModelParam<IntModel>(params, 1);
    if (!id || !amount) return;
    const auto text = [this](int32_t protoID) {
        return _round->Content->GetByID<InterpolatedLocString>(protoID)->Evaluate();
    };
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = TextOf(text(HardCodedProtoIDs::Strings::JackpotTaptipTitle));
    tip->Message = TextOf(text(HardCodedProtoIDs::Strings::JackpotTaptipMessage)->Format(amount->Value()));
    _round->Panels.Lock()->ActivateTapTip(id->Value(), tip);
}

void BingoCalls::UpdateBingosRemaining(int32_t remaining, int32_t total) {
    _round->BingosRemaining->Set(std::max(remaining, 0));
    const auto room = _round->Room();
    if (remaining < 1 && !_round->HasEnded() && room && room->IsRoundOver())
        _round->End(false, "UpdateBingosRemaining() reached 0");

    const float percent = total < 1 ? 0 : static_cast<float>(remaining) * 100 / static_cast<float>(total);
    _round->Audio->SetGameParameter("Match_NumberOfBingosRemaining", static_cast<float>(remaining));
    _round->Audio->SetGameParameter("Match_PercentBingosRemaining", percent);
    if (percent <= 0) return;
    if (percent <= 50)
        _round->Audio->SetSwitch("ambience_crowd_chatter", percent <= 24 ? "excitement_03" : "excitement_02");
    _round->Trigger("update_zidor_remaining", remaining);
}

void BingoCalls::PlayZidorCountdownSound(int32_t remaining) {
    _round->Audio->PostEvent(remaining == 0  ? "Play_ui_zidor_countdown_end"
                             : remaining > 9 ? "Play_ui_zidor_countdown_start"
                                             : "Play_ui_zidor_countdown_climb");
}

void BingoCalls::CheckToShowRateUsPopup(const std::string& reason) {
    if (!_round->IsScriptedGame->Value() && _round->RateUs) _round->RateUs->SetAppReviewReadyState(reason);
}

} // namespace Brackwen::Client
