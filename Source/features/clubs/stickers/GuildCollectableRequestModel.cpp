#include "features/clubs/stickers/GuildCollectableRequestModel.h"

#include "game/player/Player.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ResourceInventory.h"
#include "screens/ui/GuiHelper.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(GuildCollectableRequestModel, NamedModelCollection, Requester, Sticker, Progress, MyCount, TimeRemaining,
               IsExpired, IsFilled, CanDonate, IsUpdating, IsMyRequest, LootVomitData)

GuildCollectableRequestModel::GuildCollectableRequestModel(const Ref<MetaSimulation>& player,
                                                           const GuildCollectableRequest& request)
    : Sticker(New<StickerModel>(player)), _player(player) {
    const ProtoRef<ProtoSticker>& sticker = request.Collectable;
    if (const Guild::Member* const member = player->Guild()->Members().Find(request.MemberId))
        Requester->Set(*member, member->Rank, GuildMemberModel::OptionType::Roster);
    const auto collection = player->StickerBook()->GetCollectionByResource(sticker->ProtoResource);
    const int32_t* const required = collection ? collection->StickerSet.Find(sticker) : nullptr;
    Sticker->Set(sticker.Proto(), required ? *required : 0);
    Refresh(request);
}

Ref<GuildCollectableRequestModel> GuildCollectableRequestModel::Copy() {
    const auto copy = New<GuildCollectableRequestModel>(_player, Request);
    PropertyChangedImmediate.Add(
        WeakDelegate(copy, [](GuildCollectableRequestModel& self, ModelBase& original, const std::string&) {
            self.UpdateFrom(static_cast<GuildCollectableRequestModel&>(original));
        }));
    return copy;
}

void GuildCollectableRequestModel::UpdateFrom(const GuildCollectableRequestModel& original) {
    Refresh(original.Request);
    IsUpdating->Set(original.IsUpdating->Value());
}

void GuildCollectableRequestModel::Refresh(const GuildCollectableRequest& request) {
    Request = request;
    const int32_t wanted = request.Collectable->Quality->StickerDonateQuantity, given = request.TotalDonations();
    Progress->Max->SetUntyped(wanted);
    Progress->Current->SetUntyped(given);
    const TimeSpan remaining = request.Expiration - _player->Now().ToDateTime();
    TimeRemaining->Set(UI::GuiHelper::GetFriendlyTimeString(std::max(remaining, TimeSpan()), true, 2));
    IsExpired->Set(remaining <= TimeSpan());
    IsFilled->Set(given >= wanted);
    Sticker->RefreshAmount();
    MyCount->Set(Sticker->Quantity->Value());
    CanDonate->Set(!IsExpired->Value() && !IsFilled->Value() && MyCount->Value() > 0);
    IsMyRequest->Set(request.MemberId == _player->Player()->QzID());
    OnPropertyChanged();
}

bool GuildCollectableRequestModel::IsNeededForReward() const {
    const ProtoRef<ProtoResource>& resource = Request.Collectable->ProtoResource;
    const auto page = _player->StickerBook()->GetCollectionByResource(resource);
    const int32_t* const required = page ? page->StickerSet.Find(Request.Collectable) : nullptr;
    if (!required) return false;
    const int32_t owned = _player->Resources()->At(resource.ProtoID())->Current();
    return owned == *required || owned == 1;
}

void GuildCollectableRequestModel::UpdatePending(bool isPending) {
    IsUpdating->Set(isPending && CanDonate->Value() && !IsMyRequest->Value());
    OnPropertyChanged();
}

} // namespace Brackwen::Client
