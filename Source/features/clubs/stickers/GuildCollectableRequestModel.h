#pragma once
// A member's request for one sticker, of which each clubmate may give a copy.
//
//     const auto row = New<GuildCollectableRequestModel>(player, request);
//     row->Refresh(request);                                     // updates the copies received and the time left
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

    Ref<GuildCollectableRequestModel> Copy(); // for another list; it follows the changes of this one
    void Refresh(const GuildCollectableRequest& request);
    void UpdatePending(bool isPending); // marks it while the player gives a sticker, if it could be this one
    bool IsNeededForReward() const;     // the reward of a complete page, if not collected yet

    GuildCollectableRequest Request;

    Own<GuildMemberModel> Requester; // empty if they aren't in the club any more
    Ref<StickerModel> Sticker;
    Own<BoundedNumberModel> Progress{0, 1, 0}; // the copies received so far
    Own<IntModel> MyCount;                     // copies that the player has
    Own<StringModel> TimeRemaining;
    Own<BoolModel> IsExpired, IsFilled, CanDonate, IsUpdating, IsMyRequest;
    Own<LootVomitModel> LootVomitData; // the thanks for a copy

private:
    void Follow(const GuildCollectableRequestModel& original);

    const Ref<MetaSimulation> _player;
};

} // namespace Brackwen::Client
