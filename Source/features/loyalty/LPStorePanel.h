#pragma once
// Leads from the lobby into the loyalty store. The first time, it asks whether the store may know the player's
// location; players who refuse twice aren't asked again.
//
//     {"type": "LPStorePanel", "StoreTemplate": "UI/Loyalty/Store", "Place": "Store"}
//
// "lp_store_ask_location" and "lp_store_without_location" are the actions that its questions trigger. If the store asks
// the player to sign in, it opens again afterwards.
#include "core/injection/Container.h"
#include "loyalty/store/Tessorin.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

// The device's own permission dialog, a service in the container. If there is none, players aren't asked.
class ICoarseLocationPermission {
public:
    virtual ~ICoarseLocationPermission() = default;
    virtual bool IsGranted() const = 0;
    virtual Task<bool> RequestPermission() = 0; // false: refused
};

// Lets the player sign in, and then back into the store. It outlives the panel.
class LPStoreReturn final : public Object {
public:
    explicit LPStoreReturn(Container& services) : _container(RefTo(&services)) {}
    void AfterSigningIn();

private:
    const WeakRef<Container> _container;
    ActionSubscriber _actions;
};

class LPStorePanel final : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<LPStorePanel>& type);
    Ref<SceneObject> StoreTemplate;
    Handle<SceneObject> Place; // the parent of the store's objects
    Handle<SceneObject> LocationPermissionPromptInitial, LocationPermissionPromptFirstDecline,
        LocationPermissionPromptSecondDecline;

    void Show() override;
    void OnBackButtonPressed() override; // the store's own pages go back first

protected:
    void ReleaseAll() override;

private:
    void ShowPrompt(const Handle<SceneObject>& prompt); // an empty handle shows none
    void ShowStore();
    Task<> PromptPermissionsAndShowAwards();
    Task<> ShowAwardsAsync();
    void OnLoyaltyUpdated(double balance);

    Ref<Orvenna::Tessorin> _store;
    std::optional<double> _loyalty; // the balance that the store reported last
    bool _deniedOnce = false;
    ActionSubscriber _actions;
    WeakRef<Container> _container;
};

} // namespace Brackwen::Client
