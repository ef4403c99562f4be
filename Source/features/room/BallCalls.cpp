// A ball was called: the player sees it, and is helped to find it.
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/EventDomains.h"

namespace Brackwen::Client {

void ZidorRoomDataProvider::OnBallCalled(const BallCalledEvent& called) {
    const auto sim = Sim();
    if (!sim) return;
    BallTemplateData ball{.NumberValue = called.Number, .IsPowerball = called.IsPowerball};
    if (const auto column = GetZidorColumn(called.Number)) {
        ball.BallIcon = column->Icon;
        ball.ColumnLetter = column->Label;
        ball.ColumnFontMaterial = column->ColumnFontMaterial;
        ball.NumberFontMaterial = column->NumberFontMaterial;
    }
    Trigger("new_zidor_ball", ball);
    _audio->SetGameParameter("Match_NumberOfBallsRemaining",
                             static_cast<float>(sim->RoomSim()->GetBallsRemaining(called.Time)));
    PublishGlobal(Sim::ClientEventDomains::Presentation(), called);

    for (const Ref<ModelBase>& each : Cards->Items()) {
        const auto card = each.Cast<CardModel>();
        const auto space = card->FindSpace(called.Number);
        if (!space || space->IsDaubed->Value() || space->IsFreeSpace->Value()) continue;
        PublishGlobal(Sim::ClientEventDomains::Presentation(),
                      CalledBallFoundOnSpaceEvent{card->CardIndex->Value(), called.Number, IsOffScreen(*card)});
        HelpToDaub(card, space);
    }
    ShowCardSwapCTA->Set(false); // until the next hint is due
}

void ZidorRoomDataProvider::HelpToDaub(const Ref<CardModel>& card, const Ref<CardSpaceModel>& space) {
    const BallCallManager::DaubStrategy catchup = _ballCallManager->CatchupDaubStrategy();
    if (!AutoDaubActive->Value() && IsOffScreen(*card)) Run(HintAtOtherPage(card));
    if (AutoDaubActive->Value() || catchup == BallCallManager::DaubStrategy::AutoDaub)
        Run(AutoDaub(card, space));
    else if (DaubHintsActive->Value() || catchup == BallCallManager::DaubStrategy::DaubHint ||
             (_suggestsDaub && card->AvailableZidor->Value()))
        Run(ShowDaubHint(card, space));
}

Task<> ZidorRoomDataProvider::HintAtOtherPage(Ref<CardModel> card) {
    const auto sim = Sim();
    co_await _sequencer->ScaledDelay(_misc->CardSwapHintDelay);
    if (Sim() == sim && IsOffScreen(*card)) ShowCardSwapCTA->Set(true);
}

Task<> ZidorRoomDataProvider::AutoDaub(Ref<CardModel> card, Ref<CardSpaceModel> space) {
    const auto sim = Sim();
    co_await _sequencer->ScaledDelay(_misc->AutoDaubDelay);
    if (Sim() == sim) co_await AttemptDaubSpace(card, space, true);
}

Task<> ZidorRoomDataProvider::ShowDaubHint(Ref<CardModel> card, Ref<CardSpaceModel> space) {
    const auto sim = Sim();
    co_await _sequencer->ScaledDelay(_misc->DaubHintDelay);
    if (Sim() != sim || space->IsDaubed->Value() || !card->AvailableZidor->Value()) co_return;
    space->IsShowingDaubHint->Set(true);
    _suggestsDaub = false;
}

bool ZidorRoomDataProvider::IsOffScreen(const CardModel& card) const {
    return card.CardIndex->Value() / CardsPerPage() != CurrentCardPage->Value();
}

Ref<ProtoZidorColumnCollection::ZidorColumn> ZidorRoomDataProvider::GetZidorColumn(int32_t number) const {
    const auto& elements = _protoRoom->ZidorRoomElements;
    if (const auto columns = elements ? elements->ZidorColumns.Proto() : nullptr)
        if (const auto column = columns->ColumnOf(number)) return column;
    QzLogger::LogError("ZidorRoomDataProvider", "Number {0} has no column", number);
    return nullptr;
}

} // namespace Brackwen::Client
