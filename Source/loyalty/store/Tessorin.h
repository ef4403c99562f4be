#pragma once
// The loyalty store, as the game opens it over its own screens.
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
    std::string accessTokenOverride; // for programs that have no token of their own
    bool attemptAuth = false;        // asks the service for a token if the game has none
    std::string pictureFolder;       // for downloaded pictures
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
    // The first is the previous view, null when the store opens, and the second is the new one.
    WeakEvent<const AwardsViewState*, const AwardsViewState&> OnNavigationStarted, OnNavigationFinished;

    // Completes when the store has closed. The result has the reason and, unless the player closed the store, the last
    // view. It is empty if the store's object was destroyed. Pass `loyaltyFunc` for a player without an account, whose
    // balance only the game knows: such a player may look, but not buy.
    Task<std::optional<AwardsViewState>> ShowAwards(std::string accessToken, std::string context,
                                                    Ref<SceneObject> parent,
                                                    AwardsService::LoyaltyFunc loyaltyFunc = nullptr);
    Task<std::optional<AwardsViewState>> ShowAwards(Ref<AwardsUserContext> user, std::string context,
                                                    Ref<SceneObject> parent);

    // Empty strings are left out.
    static AnalyticsData Analytics(const std::string& st1, const std::string& st2, const std::string& st3,
                                   const std::string& n, const std::string& v, const Award* award);

private:
    const SceneObject& _storeTemplate;
};

} // namespace Orvenna
