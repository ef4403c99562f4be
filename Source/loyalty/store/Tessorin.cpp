#include "loyalty/store/Tessorin.h"

#include "loyalty/store/ViewManager.h"

namespace Orvenna {

Task<std::optional<AwardsViewState>> Tessorin::ShowAwards(std::string accessToken, std::string context,
                                                          Ref<SceneObject> parent,
                                                          AwardsService::LoyaltyFunc loyaltyFunc) {
    const Ref<AwardsUserContext> user = New<AwardsUserContext>(New<NetworkController>(Settings, Host));
    co_await user->Init(accessToken, Settings.attemptAuth, true, loyaltyFunc);
    const Task<std::optional<AwardsViewState>> closed = ShowAwards(user, context, parent);
    co_await closed.End();
    user->Network->Dispose();
    co_return closed.Result();
}

Task<std::optional<AwardsViewState>> Tessorin::ShowAwards(Ref<AwardsUserContext> user, std::string context,
                                                          Ref<SceneObject> parent) {
    if (parent->IsDestroyed()) co_return std::nullopt; // the player left during the login
    const Ref<SceneObject> store = _storeTemplate.Instantiate(parent.Get());
    AwardsStoreViewManager& manager = *store->Get<AwardsStoreViewManager>();
    const Task<std::optional<AwardsViewState>> closed = manager.Open(RefTo(this), user, context);
    const std::optional<AwardsViewState> last = co_await closed;
    if (!store->IsDestroyed()) store->GetWorld()->Destroy(*store);
    co_return last;
}

Tessorin::AnalyticsData Tessorin::Analytics(const std::string& st1, const std::string& st2, const std::string& st3,
                                            const std::string& n, const std::string& v, const Award* award) {
    AnalyticsData data;
    const auto add = [&](const char* key, const std::string& value) {
        if (!value.empty()) data.Add(key, value);
    };
    add("st1", st1);
    add("st2", st2);
    add("st3", st3);
    add("n", n);
    add("v", v);
    if (!award) return data;
    data.Add("reward_offer_id", award->OfferIDString());
    data.Add("reward_partner_id", Format("{0}", award->PartnerId));
    data.Add("reward_category_id", Format("{0}", award->TypeID));
    data.Add("reward_name", award->Title);
    data.Add("reward_partner_name", award->PartnerName);
    data.Add("reward_featured", Format("{0}", award->Featured));
    data.Add("reward_price", Format("{0}", award->Price));
    add("reward_snipe", award->SnipeText);
    if (award->Quantity > 0) data.Add("reward_quantity", Format("{0}", award->Quantity));
    return data;
}

} // namespace Orvenna
