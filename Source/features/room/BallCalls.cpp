#include "features/room/BallCalls.h"

#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"

namespace Brackwen::Client {

void BallCalls::SetUp(const ZidorSim& sim, const Ref<ConnectivityConfiguration>& connectivity) {
    _suggestsDaub = sim.PlayedGames() == 0;
    _manager->Initialize(connectivity, _round->Actions);
    _voice->Initialize(_round->Actions, _round->ProtoRoom->VOAudioCues);
}

void BallCalls::StopListening() {
    RoundPart::StopListening();
    _manager->Cleanup();
    _voice->Cleanup();
}

void BallCalls::OnBallCalled(const BallCalledEvent& called) {
    const auto sim = _round->Sim();
    if (!sim) return;
    BallTemplateData ball{.NumberValue = called.Number, .IsPowerball = called.IsPowerball};
    if (const auto column = GetZidorColumn(called.Number)) {
        ball.BallIcon = column->Icon;
        ball.ColumnLetter = column->Label;
        ball.ColumnFontMaterial = column->ColumnFontMaterial;
        ball.NumberFontMaterial = column->NumberFontMaterial;
    }
    _round->Trigger("new_zidor_ball", ball);
    _round->Audio->SetGameParameter("Match_NumberOfBallsRemaining",
                                    static_cast<float>(sim->RoomSim()->GetBallsRemaining(called.Time)));
    PublishGlobal(Sim::ClientEventDomains::Presentation(), called);

    for (const Ref<ModelBase>& each : _round->Cards->Items()) {
        const auto card = each.Cast<CardModel>();
        const auto space = card->FindSpace(called.Number);
        if (!space || space->IsDaubed->Value() || space->IsFreeSpace->Value()) continue;
        PublishGlobal(Sim::ClientEventDomains::Presentation(),
                      CalledBallFoundOnSpaceEvent{card->CardIndex->Value(), called.Number, _pages->IsOffScreen(*card)});
        HelpToDaub(card, space);
    }
    _round->ShowCardSwapCTA->Set(false); // hidden until HintAtOtherPage() shows it again
}

void BallCalls::HelpToDaub(const Ref<CardModel>& card, const Ref<CardSpaceModel>& space) {
    const BallCallManager::DaubStrategy catchup = _manager->CatchupDaubStrategy();
    if (!_round->AutoDaubActive->Value() && _pages->IsOffScreen(*card)) RoundContext::Run(HintAtOtherPage(card, space));
    if (_round->AutoDaubActive->Value() || catchup == BallCallManager::DaubStrategy::AutoDaub)
        RoundContext::Run(AutoDaub(card, space));
    else if (_round->DaubHintsActive->Value() || catchup == BallCallManager::DaubStrategy::DaubHint ||
             (_suggestsDaub && card->AvailableZidor->Value()))
        RoundContext::Run(ShowDaubHint(card, space));
}

Task<> BallCalls::HintAtOtherPage(Ref<CardModel> card, Ref<CardSpaceModel> space) {
    const auto sim = _round->Sim();
    co_await _round->Sequencer->ScaledDelay(_round->Misc->CardSwapHintDelay);
    if (_round->Sim() == sim && _pages->IsOffScreen(*card) && !space->IsDaubed->Value() &&
        card->AvailableZidor->Value())
        _round->ShowCardSwapCTA->Set(true);
}

Task<> BallCalls::AutoDaub(Ref<CardModel> card, Ref<CardSpaceModel> space) {
    const auto sim = _round->Sim();
    co_await _round->Sequencer->ScaledDelay(_round->Misc->AutoDaubDelay);
    if (_round->Sim() == sim) co_await _daubs->AttemptDaubSpace(card, space, true);
}

Task<> BallCalls::ShowDaubHint(Ref<CardModel> card, Ref<CardSpaceModel> space) {
    const auto sim = _round->Sim();
    co_await _round->Sequencer->ScaledDelay(_round->Misc->DaubHintDelay);
    if (_round->Sim() != sim || space->IsDaubed->Value() || !card->AvailableZidor->Value()) co_return;
    space->IsShowingDaubHint->Set(true);
    _suggestsDaub = false;
}

Ref<ProtoZidorColumnCollection::ZidorColumn> BallCalls::GetZidorColumn(int32_t number) const {
    const auto& elements = _round->ProtoRoom->ZidorRoomElements;
    if (const auto columns = elements ? elements->ZidorColumns.Proto() : nullptr)
        if (const auto column = columns->ColumnOf(number)) return column;
    QzLogger::LogError("ZidorRoomDataProvider", "Number {0} has no column", number);
    return nullptr;
}

} // namespace Brackwen::Client
