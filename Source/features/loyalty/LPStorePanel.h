#pragma once
// Opens the loyalty store from the lobby. On the first visit, asks for permission to share the player's location with
// the store. Players who refuse twice aren't asked again.
//
//     {"type": "LPStorePanel", "StoreTemplate": "UI/Loyalty/Store", "Place": "Store"}
//
// The permission prompts trigger "lp_store_ask_location" or "lp_store_without_location". If the store requires the
// player to sign in, it reopens afterwards.
#include "core/injection/Container.h"
#include "loyalty/store/Tessorin.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

// The device's own permission dialog. It is an optional service in the container; without it, players aren't asked.
class ICoarseLocationPermission {
public:
    virtual ~ICoarseLocationPermission() = default;
    virtual bool IsGranted() const = 0;
    virtual Task<bool> RequestPermission() = 0; // returns false if the player refuses
};

// Lets the player sign in, then reopens the store. Outlives the panel.
class LPStoreReturn final : public Object {
public:
    explicit LPStoreReturn(Container& services) : _container(RefTo(&services)) {}
    void SignInAndReopenStore();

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
    void OnBackButtonPressed() override; // goes back through the store's own pages first

protected:
    void ReleaseAll() override;

private:
    void ShowPrompt(const Handle<SceneObject>& prompt); // an empty handle hides all prompts
    void ShowStore();
    Task<> PromptPermissionsAndShowAwards();
    Task<> ShowAwardsAsync();
    void OnLoyaltyUpdated(double balance);

    Ref<Orvenna::Tessorin> _store;
    std::optional<double> _loyalty; // the last balance that the store reported
    bool _deniedOnce = false;
    ActionSubscriber _actions;
    WeakRef<Container> _container;
};

} // namespace Brackwen::Client
