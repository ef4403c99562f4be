#pragma once
// What a member asks his club for: one sticker, of which each clubmate may give a copy.
//
//     const auto row = New<GuildCollectableRequestModel>(player, request);
//     row->Refresh(request);                                     // what has come since then, and the time that is left
//
//     {"type": "ButtonControl", "DataKey": ".", "Result": "Action", "ActionName": "sticker_request_donate"}
#include "features/clubs/GuildMemberModel.h"
#include "features/stickers/StickerCollectionModel.h"
#include "game/clubs/GuildCollectableRequests.h"

namespace Brackwen::Client {

class GuildCollectableRequestModel final : public NamedModelCollection {
public:
    GuildCollectableRequestModel(const Ref<MetaSimulation>& player, const GuildCollectableRequest& request);
    static void Describe(DescriptionOf<GuildCollectableRequestModel>& type);

    Ref<GuildCollectableRequestModel> Copy(); // for another list: it stays like this one
    void Refresh(const GuildCollectableRequest& request);
    void UpdatePending(bool isPending); // marks it while a copy is given, if the player could give one
    bool IsNeededForReward() const;     // that of a complete page, which the player hasn't collected yet

    GuildCollectableRequest Request;

    Own<GuildMemberModel> Requester; // empty if he isn't in the club any more
    Ref<StickerModel> Sticker;
    Own<BoundedNumberModel> Progress{0, 1, 0}; // the copies that he got
    Own<IntModel> MyCount;                     // that the player has
    Own<StringModel> TimeRemaining;
    Own<BoolModel> IsExpired, IsFilled, CanDonate, IsUpdating, IsMyRequest;
    Own<LootVomitModel> LootVomitData; // the thanks for a copy

private:
    void Follow(const GuildCollectableRequestModel& original);

    const Ref<MetaSimulation> _player;
};

} // namespace Brackwen::Client
