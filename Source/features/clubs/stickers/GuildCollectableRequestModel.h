#pragma once
// A club member's request for copies of a sticker. The other members can donate them.
//
//     const auto row = New<GuildCollectableRequestModel>(player, request);
//     row->Refresh(request);                                     // updates the donations and the remaining time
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

    Ref<GuildCollectableRequestModel> Copy(); // returns a copy for another list, kept in sync with this row
    void Refresh(const GuildCollectableRequest& request);
    void UpdatePending(bool isPending); // sets IsUpdating to true only if the player can donate
    // Whether the player has only one sticker of a kind that the page needs, or just enough of them. Players with more
    // or fewer can donate without being asked.
    bool IsNeededForReward() const;

    GuildCollectableRequest Request;

    Own<GuildMemberModel> Requester; // empty if the member has left the club
    Ref<StickerModel> Sticker;
    Own<BoundedNumberModel> Progress{0, 1, 0}; // copies received, out of the requested number
    Own<IntModel> MyCount;                     // copies that the player owns
    Own<StringModel> TimeRemaining;
    Own<BoolModel> IsExpired, IsFilled, CanDonate, IsUpdating, IsMyRequest;
    Own<LootVomitModel> LootVomitData; // the player's reward for a donation

private:
    void UpdateFrom(const GuildCollectableRequestModel& original);

    const Ref<MetaSimulation> _player;
};

} // namespace Brackwen::Client
