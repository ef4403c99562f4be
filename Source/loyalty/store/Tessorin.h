#pragma once
// The loyalty store. The game opens it on top of its own screens.
//
//     Ref<Tessorin> store = New<Tessorin>(settings, host, templates.Get("UI/Loyalty/Store"));
//     store->OnLoyaltyUpdateEvent.Add({this, &Panel::OnBalance});
//     const std::optional<AwardsViewState> last = co_await store->ShowAwards(token, "Details:1234", parent);
//     if (last && last->CloseReason == AwardsStoreCloseReason::AuthenticationRequired) SignIn();
#include "core/weak/WeakEvent.h"
#include "loyalty/store/UserContext.h"
#include "loyalty/store/ViewState.h"

namespace Orvenna {

struct TessorinSettings : OrvennaNetworkSettings {
    std::string accessTokenOverride; // for host applications without an access token of their own
    bool attemptAuth = false;        // whether to request a token from the service if the game has none
    std::string pictureFolder;       // cache folder for downloaded images
};

class Tessorin : public Object {
public:
    using AnalyticsData = Dictionary<std::string, std::string>;

    Tessorin(TessorinSettings settings, StoreHost host, const SceneObject& storeTemplate)
        : Settings(std::move(settings)), Host(std::move(host)), _storeTemplate(storeTemplate) {}

    const TessorinSettings Settings;
    const StoreHost Host;

    WeakEvent<const AnalyticsData&> OnAnalyticsEvent;
    WeakEvent<double> OnLoyaltyUpdateEvent;
    // The arguments are the previous view and the new view. The previous view is null when the store opens.
    WeakEvent<const AwardsViewState*, const AwardsViewState&> OnNavigationStarted, OnNavigationFinished;

    // Opens the store, and completes when it has closed. The result contains the reason and, unless the player closed
    // the store, the last view. It is empty if the store's object was destroyed. For a player without an account, pass
    // `loyaltyFunc` to provide the balance. Such a player can browse the store but can't buy anything.
    Task<std::optional<AwardsViewState>> ShowAwards(std::string accessToken, std::string context,
                                                    Ref<SceneObject> parent,
                                                    AwardsService::LoyaltyFunc loyaltyFunc = nullptr);
    Task<std::optional<AwardsViewState>> ShowAwards(Ref<AwardsUserContext> user, std::string context,
                                                    Ref<SceneObject> parent);

    // Returns the data of an analytics event. Empty strings are omitted.
    static AnalyticsData Analytics(const std::string& st1, const std::string& st2, const std::string& st3,
                                   const std::string& n, const std::string& v, const Award* award);

private:
    const SceneObject& _storeTemplate;
};

} // namespace Orvenna
