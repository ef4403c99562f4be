#include "session/offline/OfflineSharedDataProvider.h"

#include "session/offline/OfflineSeasonPass.h"

namespace Brackwen::Client {

std::optional<JsonObject> OfflineSharedDataProvider::GetAllIfChanged() const {
    if (_transactionalCommits.IsEmpty()) return {};
    JsonObject all = _sharedValues;
    for (const auto& [key, value] : _transactionalCommits) all.Set(key, value);
    return all;
}

void OfflineSharedDataProvider::EndTransaction() {
    if (std::optional<JsonObject> all = GetAllIfChanged()) _sharedValues = std::move(*all);
    StartTransaction();
}

JsonValue OfflineSharedDataProvider::FetchSharedValue(std::string_view docKey) const {
    const JsonValue* const pending = _transactionalCommits.Find(docKey);
    return pending ? *pending : _sharedValues[docKey];
}

static JsonObject Member(const char* id, const char* rank, int32_t since) {
    return {{"id", id}, {"rank", rank}, {"updated_ts", since}};
}

JsonValue OfflineSharedDataProvider::FetchExternalValue(std::string_view docKey, const JsonValue& request) const {
    if (docKey == "unmarked_message_box_size") return _messages.Count(request["box_id"].As<std::string>());
    if (docKey == "all_messages") return _messages.Read(request["box_id"].As<std::string>());
    if (docKey == "group_members")
        return JsonObject{{"group_members", JsonObject{{"42", Member("42", "Member", 100000)},
                                                       {"4", Member("4", "Officer", 2000)},
                                                       {"7", Member("7", "Leader", 339999)}}}};
    // There is no store that could verify a purchase, so every receipt is accepted.
    if (docKey == "purchase_receipt_verification") return request;
    if (docKey == "claim_zidor_pass_milestone") return FindPassMilestone(FetchSharedValue(cPassDocument), request);
    if (docKey == "claim_zidor_pass_bonus_bank") return FindPassBonus(FetchSharedValue(cPassDocument), request);
    return FetchSharedValue(docKey);
}

} // namespace Brackwen::Client
