#include "features/room/single/SingleRoomPieces.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "features/room/ZidorRoomDataProvider.h"

namespace Brackwen::Client {

void SingleRoomImageItem::Describe(DescriptionOf<SingleRoomImageItem>& type) {
    type.Base<SmartBinder<SingleImageModel>>();
    type.Constructor<>();
    type.Injects(&SingleRoomImageItem::_actionRegistry, &SingleRoomImageItem::_dataProvidingService,
                 &SingleRoomImageItem::_zidorSimProvider);
    type.Method("Signal_ActiveBoardItem_Ended", &SingleRoomImageItem::Signal_ActiveBoardItem_Ended);
}

void SingleRoomImageItem::Start() {
    SmartBinder::Start();
    _actions.On(_actionRegistry, this,
                {{"single_room_reveal_full_image", &SingleRoomImageItem::OnRevealed},
                 {"add_single_item_loot", &SingleRoomImageItem::OnLoot}});
}

bool SingleRoomImageItem::IsThisImage(const ActionParams& params, size_t numberIndex) const {
    const auto image = DataContext();
    return image && params.at(0).As<int32_t>() == image->CardIndex->Value() &&
           params.at(numberIndex).As<int32_t>() == image->Index;
}

void SingleRoomImageItem::OnRevealed(const ActionParams& params) {
    if (IsThisImage(params, 4)) _order = params[3].As<int32_t>();
}

void SingleRoomImageItem::OnLoot(const ActionParams& params) {
    if (IsThisImage(params, 1)) _hasLoot = true;
}

void SingleRoomImageItem::Signal_ActiveBoardItem_Ended() {
    if (!_zidorSimProvider->Sim())
        return QzLogger::LogError("SingleRoomImageItem", "Signal_ActiveBoardItem_Ended :: Sim is null");
    const auto image = DataContext();
    const SingleRoomCardProgressFlyAnimParam flight{&Owner(), image->CardIndex->Value(), image->ItemId->Value(),
                                                    image->ItemImage->Value(), Owner().Area.size};
    if (std::exchange(_hasLoot, false))
        _actionRegistry->TriggerAction("single_item_fly_to_brief_case_animation", flight);

    // If the player has already found enough pictures of this kind, the picture doesn't fly to the counter.
    const auto room = _dataProvidingService->GetDataProvider<ZidorRoomDataProvider>();
    const auto card = room ? room->GetCard(flight.CardIndex) : nullptr;
    const auto counter = card ? card->GetProgressItemModel(image->ProtoRoomItem) : nullptr;
    if (!counter) return; // the picture isn't required for a bingo
    if (_order <= counter->RequiredNumber->Value())
        return _actionRegistry->TriggerAction("play_singleroom_card_progress_fly_animation", flight);
    const SingleRoomCardProgressUpdateAmountParam counted{flight.CardIndex, counter->Index};
    _actionRegistry->TriggerAction("finish_singleroom_card_progress_update_amount_animation", counted);
    _actionRegistry->TriggerAction("play_singleroom_card_progress_update_amount_animation", counted);
}

void SingleRoomRequiredItem::Describe(DescriptionOf<SingleRoomRequiredItem>& type) {
    using Self = SingleRoomRequiredItem;
    type.Base<SmartBinder<SingleRequiredItemModel>>();
    type.Constructor<>();
    type.Field("_reachDirector", &Self::_reachDirector);
    type.Field("_startFlyDirector", &Self::_startFlyDirector);
    type.Field("_delayTimeUpdateTextAmount", &Self::_delayTimeUpdateTextAmount);
    type.Injects(&Self::_actionRegistry, &Self::_dataProvidingService);
    type.Method("OnVomitReachTarget", &Self::OnVomitReachTarget);
    type.Method("OnUpdateAmountTextAnimEnd", &Self::OnUpdateAmountTextAnimEnd);
    type.Method("PlayRoyalCharmStartFlyAnimation", &Self::PlayRoyalCharmStartFlyAnimation);
}

SingleRoomCardProgressUpdateAmountParam SingleRoomRequiredItem::CounterParam() const {
    return {DataContext()->CardIndex->Value(), DataContext()->Index};
}

void SingleRoomRequiredItem::OnVomitReachTarget() {
    if (!DataContext()->IsFull->Value() && _reachDirector && _reachDirector->Asset()) {
        const auto room = _dataProvidingService->GetDataProvider<ZidorRoomDataProvider>();
        const std::string group =
            DataContext()->ItemIdModel->Value() + (room && room->PlayingOnTablet() ? "_tablet" : "");
        for (TimelineTrack& track : _reachDirector->Asset()->Tracks)
            if (track.isGroup) track.isMuted = track.name != group;
        Restart(_reachDirector);
    }
    _actionRegistry->TriggerAction("finish_singleroom_card_progress_update_amount_animation", CounterParam());
    StartRoutine(UpdateAmountSoon());
}

Routine SingleRoomRequiredItem::UpdateAmountSoon() {
    if (_delayTimeUpdateTextAmount > 0) co_await TimeSpan::FromSeconds(_delayTimeUpdateTextAmount);
    _actionRegistry->TriggerAction("play_singleroom_card_progress_update_amount_animation", CounterParam());
}

void SingleRoomRequiredItem::OnUpdateAmountTextAnimEnd() {
    _actionRegistry->TriggerAction("finish_singleroom_card_progress_update_amount_animation", CounterParam());
}

void SingleRoomRequiredItem::PlayRoyalCharmStartFlyAnimation() { Restart(_startFlyDirector); }

void SingleRoomZidorVfxController::Describe(DescriptionOf<SingleRoomZidorVfxController>& type) {
    using Self = SingleRoomZidorVfxController;
    type.Base<Component>();
    type.Constructor<>();
    type.Field("CardIndex", &Self::CardIndex);
    type.Injects(&Self::_actionRegistry);
    type.Method("ZidorVfxStart", &Self::ZidorVfxStart);
    type.Method("ZidorVfxEnd", &Self::ZidorVfxEnd);
    type.Method("ZidorTextShow", &Self::ZidorTextShow);
    type.Method("RoyalCharmDiamondStartFly", &Self::RoyalCharmDiamondStartFly);
    type.Method("RoyalCharmSpadeStartFly", &Self::RoyalCharmSpadeStartFly);
    type.Method("RoyalCharmOvalStartFly", &Self::RoyalCharmOvalStartFly);
}

} // namespace Brackwen::Client
