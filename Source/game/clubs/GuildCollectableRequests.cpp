#include "game/clubs/GuildCollectableRequests.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "serialization/Markup.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

void GuildCollectableRequest::Contribution::Describe(DescriptionOf<Contribution>& type) {
    using Self = Contribution;
    type.Inside<GuildCollectableRequest>();
    QZ_EACH(QZ_RECORD_FIELD, MemberId, Amount)
}
void GuildCollectableRequest::Describe(DescriptionOf<GuildCollectableRequest>& type) {
    using Self = GuildCollectableRequest;
    QZ_EACH(QZ_RECORD_FIELD, Id, MemberId, Timestamp, Expiration, Collectable, Contributions, ClaimedContributions)
    QZ_EACH(QZ_PROPERTY, TotalDonations, RemainingDonations)
    QZ_EACH(QZ_METHOD, IsExpired)
}

int32_t GuildCollectableRequest::TotalDonations() const {
    int32_t total = ClaimedContributions;
    for (const Contribution& each : Contributions) total += each.Amount;
    return total;
}

int32_t GuildCollectableRequest::RemainingDonations() const {
    return (Collectable ? Collectable->Quality->StickerDonateQuantity : 0) - TotalDonations();
}

void GuildCollectableRequest::AddContribution(int64_t memberId, int32_t amount) {
    const auto earlier = std::ranges::find(Contributions, memberId, &Contribution::MemberId);
    if (earlier == Contributions.end())
        Contributions.push_back({memberId, amount});
    else
        earlier->Amount += amount;
}

static GuildCollectableRequest ReadRequest(const std::string& id, const JsonValue& json, IProtoResolver& content) {
    const auto time = [&](std::string_view key) {
        return DateTime::FromUnixMilliseconds(Json::GetValue<int64_t>(json, key));
    };
    GuildCollectableRequest request;
    request.Id = id;
    request.MemberId = Json::GetValue<int64_t>(json, "member_id");
    request.Timestamp = time("timestamp");
    request.Expiration = time("expiration");
    request.Collectable = content.CreateProtoRef<ProtoSticker>(Json::GetValue<int32_t>(json, "collectable"));
    request.ClaimedContributions = Json::GetValue<int32_t>(json, "claimed_contributions");
    if (const auto* contributions = json["contributions"].TryAs<JsonArray>())
        for (const JsonValue& each : *contributions)
            request.Contributions.push_back(
                {Json::GetValue<int64_t>(each, "member_id"), Json::GetValue<int32_t>(each, "amount")});
    return request;
}

GuildCollectableRequestsSharedView::GuildCollectableRequestsSharedView(const JsonValue& json, IProtoResolver& content)
    : _nextId(Json::GetValue<int64_t>(json, "next_id", 1)) {
    const JsonValue& requests = json["requests"];
    if (!requests.Is<JsonObject>()) {
        QzLogger::LogWarning(LogChannel,
                             "Requests dictionary from GuildCollectableRequestsSharedView was null! Object in JSON was "
                             "{0}",
                             requests.IsNull() ? "NULL" : NameOf(requests.Kind()));
        return;
    }
    for (const auto& [id, request] : requests.As<JsonObject>())
        if (request.Is<JsonObject>()) _requests.Add(id, ReadRequest(id, request, content));
}

JsonObject GuildCollectableRequestsSharedView::ToJson() const {
    JsonObject requests;
    for (const auto& [id, request] : _requests) {
        JsonArray contributions;
        for (const auto& [member, amount] : request.Contributions)
            contributions.Add(JsonObject{{"member_id", member}, {"amount", amount}});
        requests.Set(id, JsonObject{{"member_id", request.MemberId},
                                    {"timestamp", request.Timestamp.ToUnixMilliseconds()},
                                    {"expiration", request.Expiration.ToUnixMilliseconds()},
                                    {"collectable", request.Collectable.ProtoID()},
                                    {"contributions", contributions},
                                    {"claimed_contributions", request.ClaimedContributions}});
    }
    return {{"next_id", _nextId}, {"requests", requests}};
}

void GuildCollectableRequestsSharedView::AddRequest(int64_t requesterId, const ProtoRef<ProtoSticker>& sticker,
                                                    DateTime now, DateTime expiration) {
    GuildCollectableRequest request;
    request.Id = std::to_string(_nextId++);
    request.MemberId = requesterId;
    request.Timestamp = now;
    request.Expiration = expiration;
    request.Collectable = sticker;
    _requests.Add(request.Id, request);
}

int32_t GuildCollectableRequestsSharedView::AddContribution(const std::string& id, int64_t senderId, int32_t quantity) {
    GuildCollectableRequest* request = _requests.Find(id);
    if (!request) {
        QzLogger::LogWarning(LogChannel, "FillRequest: Request with ID {0} not found!", id);
        return 0;
    }
    const int32_t amount = std::min(request->RemainingDonations(), quantity);
    if (amount > 0) request->AddContribution(senderId, amount);
    return request->RemainingDonations();
}

void GuildCollectableRequestsSharedView::ClaimContributions(const std::string& id, int32_t amount) {
    GuildCollectableRequest* request = _requests.Find(id);
    if (!request) return;
    for (auto& contribution : request->Contributions) {
        const int32_t claimed = std::clamp(amount, 0, contribution.Amount);
        contribution.Amount -= claimed;
        request->ClaimedContributions += claimed;
        amount -= claimed;
    }
    std::erase_if(request->Contributions, [](const auto& contribution) { return contribution.Amount == 0; });
}

void GuildCollectableRequestsSharedView::Cleanup() {
    _requests.RemoveWhere([](const auto& each) {
        const GuildCollectableRequest& request = each.second;
        return !request.Collectable.HasValue() || request.Expiration == DateTime() ||
               request.Expiration == DateTime::UnixEpoch;
    });
    if (_nextId == 0) _nextId = 1;
}

void GuildCollectableRequestsSharedView::RemoveExpired(int64_t requesterId, DateTime time) {
    _requests.RemoveWhere([&](const auto& each) {
        const GuildCollectableRequest& request = each.second;
        return request.MemberId == requesterId && request.IsExpired(time) && request.Contributions.empty();
    });
}

} // namespace Brackwen::Sim::Meta
