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

    Ref<GuildCollectableRequestModel> Copy(); // for another list; the copy changes along with this row
    void Refresh(const GuildCollectableRequest& request);
    void UpdatePending(bool isPending); // sets IsUpdating if the player could give this sticker
    bool IsNeededForReward() const;     // whether giving a copy would cost the player a page's reward

    GuildCollectableRequest Request;

    Own<GuildMemberModel> Requester; // empty if they aren't in the club any more
    Ref<StickerModel> Sticker;
    Own<BoundedNumberModel> Progress{0, 1, 0}; // the copies received so far
    Own<IntModel> MyCount;                     // copies that the player has
    Own<StringModel> TimeRemaining;
    Own<BoolModel> IsExpired, IsFilled, CanDonate, IsUpdating, IsMyRequest;
    Own<LootVomitModel> LootVomitData; // the player's reward for giving a copy

private:
    void Follow(const GuildCollectableRequestModel& original);

    const Ref<MetaSimulation> _player;
};

} // namespace Brackwen::Client
