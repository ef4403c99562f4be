#include "loyalty/store/Purchases.h"

#include "runtime/text/Format.h"

#include <algorithm>

namespace Orvenna {

namespace {

using Transactions = std::vector<int32_t>;

template<class T> bool HasRecord(const UniResponse<T>& answer) {
    return answer.successful() && answer.ParseResponse() != nullptr;
}

// Sets the response code to 0, which means that the result of the purchase is unknown: a gateway gave up, or the answer
// is incomplete.
UniResponse<AwardOwned> Unanswered(UniResponse<AwardOwned> answer) {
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

// Returns the player's transactions for this award so far, or nullopt if the service doesn't tell.
Task<std::optional<Transactions>> PurchasesOf(Ref<AwardsUserContext> user, int32_t offerID) {
    const UniResponse<WalletResponse> answer = co_await user->Awards->OwnedAwards();
    if (!HasRecord(answer)) co_return std::nullopt;
    Transactions purchases;
    for (const Ref<AwardOwned>& owned : AwardsIn(*answer.ParseResponse()))
        if (owned->OfferID == offerID) purchases.push_back(owned->TransactionID);
    co_return purchases;
}

} // namespace

// Until a purchase is settled, the preferences store under this key how many of the award the player had before it.
std::string Purchases::KeyOf(const Award& award) const {
    return Format("unanswered_purchase_{0}_{1}", _player, award.OfferText());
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
    std::optional<Transactions> purchases = co_await PurchasesOf(user, award->OfferID);
    if (!purchases) co_return {};
    const std::string key = KeyOf(*award);
    if (!_preferences->Has(key) || std::ssize(*purchases) <= _preferences->GetInt(key)) {
        const size_t before = purchases->size();
        _preferences->SetInt(key, static_cast<int32_t>(before));
        _preferences->Save(); // the game may end before the answer comes
        const UniResponse<AwardOwned> answer = co_await user->Awards->Purchase(award->OfferText(), *account);
        const bool isRefused = answer.responseCode() >= 400 && answer.responseCode() < 500;
        if (isRefused || HasRecord(answer)) co_return answer;
        purchases = co_await PurchasesOf(user, award->OfferID);
        if (!purchases || purchases->size() <= before) co_return Unanswered(answer);
    }
    const UniResponse<AwardOwned> owned =
        co_await user->Awards->OwnedAward(std::to_string(*std::ranges::max_element(*purchases)));
    co_return HasRecord(owned) ? owned : Unanswered(owned);
}

void Purchases::Settle(const Award& award) { _preferences->Delete(KeyOf(award)); }

void Purchases::Settle(const WalletResponse& wallet) {
    Dictionary<std::string, int32_t> counts;
    for (const Ref<AwardOwned>& owned : AwardsIn(wallet)) ++counts[KeyOf(*owned)];
    for (const auto& [key, count] : counts)
        if (_preferences->Has(key) && count > _preferences->GetInt(key)) _preferences->Delete(key);
}

} // namespace Orvenna
