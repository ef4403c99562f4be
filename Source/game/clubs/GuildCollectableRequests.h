#pragma once
// The sticker requests of a club's members, with the donations to them. There is one document for each club. Only the
// backend's operations change it (GuildCollectableOperations.h).
//
//     const GuildCollectableRequest* request = view->GetRequest("7");            // null if there is none
//     view->AddContribution("7", donor, 2);                                      // adds no more than are needed
#include "content/IProtoResolver.h"
#include "game/quests/Stickers.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::Meta {

struct GuildCollectableRequest {
    struct Contribution {
        int64_t MemberId = 0;
        int32_t Amount = 0;
        static void Describe(DescriptionOf<Contribution>& type);
    };

    int32_t TotalDonations() const; // includes claimed donations
    int32_t RemainingDonations() const;
    bool IsExpired(DateTime now) const { return now >= Expiration; }
    void AddContribution(int64_t memberId, int32_t amount);
    static void Describe(DescriptionOf<GuildCollectableRequest>& type);

    std::string Id;
    int64_t MemberId = 0; // the member who made the request
    DateTime Timestamp, Expiration;
    ProtoRef<ProtoSticker> Collectable;
    std::vector<Contribution> Contributions; // unclaimed donations, one entry for each donor
    int32_t ClaimedContributions = 0;
};

class GuildCollectableRequestsSharedView final : public Object {
public:
    static constexpr std::string_view LogChannel = "GuildCollectableRequestsSharedView";

    GuildCollectableRequestsSharedView() = default;
    GuildCollectableRequestsSharedView(const JsonValue& json, IProtoResolver& content);
    JsonObject ToJson() const;

    const Dictionary<std::string, GuildCollectableRequest>& Requests() const noexcept { return _requests; }
    const GuildCollectableRequest* GetRequest(const std::string& id) const { return _requests.Find(id); }

    void AddRequest(int64_t requesterId, const ProtoRef<ProtoSticker>& sticker, DateTime now, DateTime expiration);
    // Returns how many stickers the request still needs.
    int32_t AddContribution(const std::string& id, int64_t senderId, int32_t quantity);
    void ClaimContributions(const std::string& id, int32_t amount); // claims the oldest contributions first
    void RemoveRequest(const std::string& id) { _requests.Remove(id); }
    void Cleanup(); // removes requests without a sticker or an expiration time
    // Removes the member's requests that expired by `time`, except for those with unclaimed stickers.
    void RemoveExpired(int64_t requesterId, DateTime time);

private:
    int64_t _nextId = 1;
    Dictionary<std::string, GuildCollectableRequest> _requests;
};

} // namespace Brackwen::Sim::Meta
