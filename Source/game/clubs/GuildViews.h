#pragma once
// What the backend tells of clubs: of the player's own, and of members.
//
//     FetchRequests MakeFetchRequests(…) const override { return {New<GuildFetchRequest>()}; }
//     sim->Guild()->InitFromPayload(view->Payload.As<JsonObject>());
#include "game/shared/FetchRequest.h"
#include "game/shared/MetaSharedKeys.h"

namespace Brackwen::Sim::Meta {

class GuildFetchRequest final : public FetchRequest {
public:
    const ISharedKey& SharedKey() const override { return MetaSharedKeys::Guild; }
    std::optional<JsonValue> ToJson() const override { return JsonObject{{"type", "guild"}}; }
};

class GuildMembershipFetchRequest final : public FetchRequest {
public:
    explicit GuildMembershipFetchRequest(std::vector<int64_t> memberIds) : MemberIds(std::move(memberIds)) {}
    const ISharedKey& SharedKey() const override { return MetaSharedKeys::GuildMembership; }
    std::optional<JsonValue> ToJson() const override {
        return JsonObject{{"type", "guild"}, {"member_ids", JsonArray({MemberIds.begin(), MemberIds.end()})}};
    }

    const std::vector<int64_t> MemberIds;
};

// As they were sent.
class GuildSharedView final : public Object {
public:
    explicit GuildSharedView(JsonValue json = JsonObject()) : Payload(std::move(json)) {}
    const JsonValue Payload;
};
class GuildMembershipSharedView final : public Object {
public:
    explicit GuildMembershipSharedView(JsonValue json = JsonObject()) : Payload(std::move(json)) {}
    const JsonValue Payload;
};

} // namespace Brackwen::Sim::Meta
