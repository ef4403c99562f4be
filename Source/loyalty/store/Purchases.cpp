#include "loyalty/store/Purchases.h"

#include "runtime/text/Format.h"

#include <algorithm>

namespace Orvenna {

namespace {

using Transactions = std::vector<int32_t>;

template<class T> bool HasRecord(const UniResponse<T>& answer) {
    return answer.successful() && answer.ParseResponse() != nullptr;
}

// Sets the response code to 0 to indicate that the result of the purchase is unknown, for example because of a gateway
// timeout or an incomplete response.
UniResponse<AwardOwned> WithUnknownResult(UniResponse<AwardOwned> answer) {
    answer.responseData.ResponseCode = 0;
    return answer;
}

std::vector<Ref<AwardOwned>> AwardsIn(const WalletResponse& wallet) {
    std::vector<Ref<AwardOwned>> awards;
    for (const auto* lanes : {&wallet.Available, &wallet.History})
        for (const Ref<WalletLane>& lane : *lanes)
            for (const Ref<AwardOwned>& owned : lane ? lane->AwardsOwned : std::vector<Ref<AwardOwned>>())
                if (owned) awards.push_back(owned);
    return awards;
}

// Returns the ids of the player's transactions for this award, or std::nullopt if the wallet can't be loaded.
Task<std::optional<Transactions>> LoadTransactions(Ref<AwardsUserContext> user, int32_t offerID) {
    const UniResponse<WalletResponse> answer = co_await user->Awards->OwnedAwards();
    if (!HasRecord(answer)) co_return std::nullopt;
    Transactions transactions;
    for (const Ref<AwardOwned>& owned : AwardsIn(*answer.ParseResponse()))
        if (owned->OfferID == offerID) transactions.push_back(owned->TransactionID);
    co_return transactions;
}

} // namespace

// Returns the preferences key of an unsettled purchase. The stored value is the number of these awards that the player
// owned before the purchase.
std::string Purchases::KeyOf(const Award& award) const {
    return Format("unanswered_purchase_{0}_{1}", _player, award.OfferIDString());
}

Task<UniResponse<AwardOwned>> Purchases::Buy(const Ref<AwardsUserContext>& user, const Ref<Award>& award,
                                             const Ref<AwardsAccountInfo>& account) {
    const Task<UniResponse<AwardOwned>> purchase = BuyAfter(_last, user, award, account);
    _last = purchase;
    return purchase;
}

Task<UniResponse<AwardOwned>> Purchases::BuyAfter(Task<> last, Ref<AwardsUserContext> user, Ref<Award> award,
                                                  Ref<AwardsAccountInfo> account) {
    if (last) co_await last.End();
    std::optional<Transactions> transactions = co_await LoadTransactions(user, award->OfferID);
    if (!transactions) co_return {};
    const std::string key = KeyOf(*award);
    if (!_preferences->Has(key) || std::ssize(*transactions) <= _preferences->GetInt(key)) {
        const size_t before = transactions->size();
        _preferences->SetInt(key, static_cast<int32_t>(before));
        _preferences->Save(); // the game may end before the response arrives
        const UniResponse<AwardOwned> answer = co_await user->Awards->Purchase(award->OfferIDString(), *account);
        const bool isRefused = answer.responseCode() >= 400 && answer.responseCode() < 500;
        if (isRefused || HasRecord(answer)) co_return answer;
        transactions = co_await LoadTransactions(user, award->OfferID);
        if (!transactions || transactions->size() <= before) co_return WithUnknownResult(answer);
    }
    const UniResponse<AwardOwned> owned =
        co_await user->Awards->OwnedAward(std::to_string(*std::ranges::max_element(*transactions)));
    co_return HasRecord(owned) ? owned : WithUnknownResult(owned);
}

void Purchases::Settle(const Award& award) { _preferences->Delete(KeyOf(award)); }

void Purchases::Settle(const WalletResponse& wallet) {
    Dictionary<std::string, int32_t> counts;
    for (const Ref<AwardOwned>& owned : AwardsIn(wallet)) ++counts[KeyOf(*owned)];
    for (const auto& [key, count] : counts)
        if (_preferences->Has(key) && count > _preferences->GetInt(key)) _preferences->Delete(key);
}

} // namespace Orvenna
