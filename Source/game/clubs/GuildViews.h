#pragma once
// Documents from the backend about clubs: one about the player's own club, and one about members.
//
//     FetchRequests MakeFetchRequests(…) const override { return {New<GuildFetchRequest>()}; }
//     sim->Guild()->InitFromPayload(view->Payload.As<JsonObject>());
#include "core/logging/QzLogger.h"
#include "core/logging/Redaction.h"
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

// The backend's data about the player's club.
class GuildSharedView final : public Object {
public:
    GuildSharedView() : Payload(JsonObject()) {}
    explicit GuildSharedView(JsonValue json) : Payload(std::move(json)) {
        QzLogger::LogDebug("GuildSharedView", "{0}", WithoutSecrets(Payload));
    }
    const JsonValue Payload;
};
class GuildMembershipSharedView final : public Object {
public:
    GuildMembershipSharedView() : Payload(JsonObject()) {}
    explicit GuildMembershipSharedView(JsonValue json) : Payload(std::move(json)) {
        QzLogger::LogDebug("GuildMembershipSharedView", "{0}", WithoutSecrets(Payload));
    }
    const JsonValue Payload;
};

} // namespace Brackwen::Sim::Meta
