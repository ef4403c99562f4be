#include "loyalty/store/Purchase.h"

#include <algorithm>

namespace Orvenna {

using Transactions = std::vector<int32_t>;

// By which the player has got this award so far; none without an answer.
static Task<std::optional<Transactions>> PurchasesOf(Ref<AwardsUserContext> user, int32_t offerID) {
    const UniResponse<WalletResponse> answer = co_await user->Awards->OwnedAwards();
    if (answer.responseCode() == 0) co_return std::nullopt;
    Transactions purchases;
    const Ref<WalletResponse> wallet = answer.ParseResponse();
    if (!wallet) co_return purchases;
    for (const auto* lanes : {&wallet->Available, &wallet->History})
        for (const Ref<WalletLane>& lane : *lanes)
            for (const Ref<AwardOwned>& owned : lane ? lane->AwardsOwned : std::vector<Ref<AwardOwned>>())
                if (owned && owned->OfferID == offerID) purchases.push_back(owned->TransactionID);
    co_return purchases;
}

Task<UniResponse<AwardOwned>> BuyOnce(Ref<AwardsUserContext> user, Ref<Preferences> preferences, Ref<Award> award,
                                      Ref<AwardsAccountInfo> account) {
    // For as long as a purchase has no answer: how many there were before it.
    const std::string key = "unanswered_purchase_" + award->OfferText();
    const auto wasMade = [&](const std::optional<Transactions>& purchases) {
        return purchases && preferences->Has(key) && std::ssize(*purchases) > preferences->GetInt(key);
    };
    std::optional<Transactions> purchases = co_await PurchasesOf(user, award->OfferID);
    UniResponse<AwardOwned> answer;
    if (purchases && !wasMade(purchases)) {
        preferences->SetInt(key, static_cast<int32_t>(purchases->size()));
        preferences->Save(); // the game may end before the answer comes
        answer = co_await user->Awards->Purchase(award->OfferText(), *account);
        if (answer.responseCode() == 0) purchases = co_await PurchasesOf(user, award->OfferID);
    }
    if (answer.responseCode() == 0 && wasMade(purchases))
        answer = co_await user->Awards->OwnedAward(std::to_string(*std::ranges::max_element(*purchases)));
    if (answer.responseCode() != 0) preferences->Delete(key);
    co_return answer;
}

} // namespace Orvenna
