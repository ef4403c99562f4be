// Phones show two cards at a time. Cards of some rooms hide items under their spaces, which daubs reveal.
#include "core/events/Publish.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/EventDomains.h"
#include "game/zidor/cards/SingleCardData.h"

namespace Brackwen::Client {

void ZidorRoomDataProvider::OnToggleSwapZidorCards() {
    const int32_t page = CurrentCardPage->Value() < _maxCardPage ? CurrentCardPage->Value() + 1 : 0;
    CurrentCardPage->Set(page);
    Trigger("zidor_set_card_page", page);
    _audio->PostEvent("Play_ui_card");
    PublishGlobal(Sim::ClientEventDomains::Presentation(), SwappedCardsEvent{page});
    ShowCardSwapCTA->Set(false);
}

void ZidorRoomDataProvider::OnFinishMoveToGameplayCamera() {
    const auto sim = Sim();
    if (!sim) return;
    IsSingleRoom->Set(IsSingle());
    const auto& button = IsSingle() ? ShowSingleCardSwapButton : ShowCardSwapButton;
    button->Set(sim->ZidorCardCount() >= 3 && !_playingOnTablet && !_protoRoom->AutoDaub);
}

void ZidorRoomDataProvider::RevealItem(const DaubedSpaceEvent& daub) {
    const auto sim = Sim();
    const auto card = GetCard(daub.CardIndex);
    const auto space = card ? card->CardData->GetSpaceByNumber(daub.Number) : nullptr;
    if (!sim || !space || !space->IsPartOfItem()) return;
    int32_t number = 0;
    const auto item = sim->GetNewRevealedImageIndex(daub.CardIndex, space->Index(), number);
    const auto counter = item ? card->GetProgressItemModel(item) : nullptr;
    if (!counter) return Trigger("single_room_update_mini_card", ActionParams{daub.CardIndex, number, false});

    counter->IncreaseAmount();
    Trigger("start_singleroom_card_progress_update_amount_animation",
            SingleRoomCardProgressUpdateAmountParam{daub.CardIndex, counter->Index});
    Trigger("single_room_update_mini_card", ActionParams{daub.CardIndex, number, true});
    const auto revealed = card->CardData->RoomSingleCardData()->RevealedSingleItemTypeDic();
    const int32_t* count = revealed.Find(ProtoRef<Sim::Proto::ProtoRoomItem>(item));
    Trigger("single_room_reveal_full_image",
            ActionParams{daub.CardIndex, space->Index(), card->FindImage(number), count ? *count : 0, number});
}

void ZidorRoomDataProvider::ShowRevealedItem(const DaubedSpaceEvent& daub) {
    const auto card = GetCard(daub.CardIndex);
    const auto space = card ? card->CardData->GetSpaceByNumber(daub.Number) : nullptr;
    if (!space || !card->CardData->RoomSingleCardData()) return;
    const int32_t number = card->CardData->RoomSingleCardData()->ItemAt(space->Column(), space->Row());
    _actionRegistry->TryTriggerAction("single_room_play_reveal_full_image_animation",
                                      ActionParams{daub.CardIndex, space->Index(), card->FindImage(number)});
}

void ZidorRoomDataProvider::OnUpdateSingleItemLoot(const Vintrel::Sim::ZidorSim::UpdateSingleItemLoot& loot) {
    Trigger("add_single_item_loot", ActionParams{loot.CardIndex, loot.SingleImageIndex});
}

void ZidorRoomDataProvider::OnSetSingleRoomProgressBarAmountUI(const SingleRoomCardProgressUpdateAmountParam& param) {
    const auto& [cardIndex, itemIndex] = param;
    const auto card = GetCard(cardIndex);
    if (const auto counter = card ? card->GetProgressItemModel(itemIndex) : nullptr) counter->UpdateAmountUI();
}

void ZidorRoomDataProvider::ForceUpdateProgressBar(int32_t cardIndex) {
    const auto card = GetCard(cardIndex);
    if (!card) return;
    for (const Ref<ModelBase>& counter : card->ProgressItems->Items())
        counter.Cast<SingleRequiredItemModel>()->UpdateAmountUI();
}

void ZidorRoomDataProvider::OnSingleRoomZidorVfxStart() {
    if (const auto data = SingleRoomData()) _audio->PostEvent(data->ZidorSound);
}

void ZidorRoomDataProvider::OnSingleRoomZidorVfxEnd() { _zidorEffects = std::max(_zidorEffects - 1, 0); }

void ZidorRoomDataProvider::OnSingleRoomZidorTextShow() {
    if (const std::string* cue = VoiceCue("zidor")) _audio->PostEvent(*cue);
}

} // namespace Brackwen::Client
