#include "features/room/HiddenItems.h"

#include "game/EventDomains.h"
#include "game/zidor/cards/SingleCardData.h"
#include "game/zidor/content/SingleItemRooms.h"

namespace Brackwen::Client {

void HiddenItems::Listen() {
    _subscriber.SubscribeGlobal(Sim::SimEventDomains::ZidorSim(), {this, &HiddenItems::OnLoot});
    _actions.On(_round->Actions, this,
                {{"play_singleroom_card_progress_update_amount_animation", &HiddenItems::OnItemReachedCounter},
                 {"single_room_force_set_progress_bar", &HiddenItems::UpdateCounters},
                 {"single_room_zidor_vfx_start", &HiddenItems::OnBingoEffectStart},
                 {"single_room_zidor_vfx_end", &HiddenItems::OnBingoEffectEnd},
                 {"single_room_zidor_text_show", &HiddenItems::OnBingoText}});
}

void HiddenItems::Reveal(const DaubedSpaceEvent& daub) {
    const bool hasLoot = std::exchange(_hasLoot, false);
    const auto sim = _round->Sim();
    const auto card = _round->GetCard(daub.CardIndex);
    const auto space = card ? card->CardData->GetSpaceByNumber(daub.Number) : nullptr;
    if (!sim || !space || !space->IsPartOfItem()) return;
    int32_t number = 0;
    const auto item = sim->GetNewRevealedImageIndex(daub.CardIndex, space->Index(), number);
    const auto counter = item ? card->GetProgressItemModel(item) : nullptr;
    if (counter) {
        counter->IncreaseAmount();
        _round->Trigger("start_singleroom_card_progress_update_amount_animation",
                        SingleRoomCardProgressUpdateAmountParam{daub.CardIndex, counter->Index});
    }
    _round->Trigger("single_room_update_mini_card", ActionParams{daub.CardIndex, number, static_cast<bool>(counter)});
    if (!counter && !hasLoot) return;
    const auto revealed = card->CardData->RoomSingleCardData()->RevealedSingleItemTypeDic();
    const int32_t* count = revealed.Find(ProtoRef<Sim::Proto::ProtoRoomItem>(item));
    _round->Trigger("single_room_reveal_full_image",
                    ActionParams{daub.CardIndex, space->Index(), card->FindImage(number), count ? *count : 0, number});
}

void HiddenItems::ShowRevealed(const DaubedSpaceEvent& daub) {
    const auto card = _round->GetCard(daub.CardIndex);
    const auto space = card ? card->CardData->GetSpaceByNumber(daub.Number) : nullptr;
    if (!space || !card->CardData->RoomSingleCardData()) return;
    const int32_t number = card->CardData->RoomSingleCardData()->ItemAt(space->Column(), space->Row());
    _round->Trigger("single_room_play_reveal_full_image_animation",
                    ActionParams{daub.CardIndex, space->Index(), card->FindImage(number)});
}

void HiddenItems::OnLoot(const Vintrel::Sim::ZidorSim::UpdateSingleItemLoot& loot) {
    _hasLoot = true; // the event of the daub follows immediately
    _round->Trigger("add_single_item_loot", ActionParams{loot.CardIndex, loot.SingleImageIndex});
}

void HiddenItems::OnItemReachedCounter(const SingleRoomCardProgressUpdateAmountParam& param) {
    const auto& [cardIndex, itemIndex] = param;
    const auto card = _round->GetCard(cardIndex);
    if (const auto counter = card ? card->GetProgressItemModel(itemIndex) : nullptr) counter->UpdateAmountUI();
}

void HiddenItems::UpdateCounters(int32_t cardIndex) {
    const auto card = _round->GetCard(cardIndex);
    if (!card) return;
    for (const Ref<ModelBase>& counter : card->ProgressItems->Items())
        counter.Cast<SingleRequiredItemModel>()->UpdateAmountUI();
}

void HiddenItems::OnBingoEffectStart() {
    if (const auto data = _round->SingleRoomData()) _round->Audio->PostEvent(data->ZidorSound);
}

void HiddenItems::OnBingoEffectEnd() { --_bingoEffects; }

void HiddenItems::OnBingoText() {
    if (const std::string* cue = _round->VoiceCue("zidor")) _round->Audio->PostEvent(*cue);
}

} // namespace Brackwen::Client
