#pragma once
// The models of the lobby's HUD: the player's profile, the player's resources, and the back button. Dialogs specify in
// their templates which parts of the HUD are shown (HudWish.h). The lobby itself controls the HUD with the actions
// listed in MetaHUDModelData.cpp.
//
//     actions->TryTriggerAction("set_metahud_visible", ActionParams{false, true});   // HUD hidden, roundels shown
//
// The animated counters are in HUDCounters.h. The resources shown for open panels are in HUDResourceSet.h.
#include "features/hud/HUDCounters.h"
#include "features/hud/HUDResourceSet.h"
#include "features/people/People.h"
#include "game/loyalty/Loyalty.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/layers/HudWish.h"

namespace Brackwen::Client {

class MetaHUDModelData final : public HUDCounters {
public:
    using ResourceSet = Ref<InventoryBasedHUDResourceSet>;

    MetaHUDModelData(const Ref<Container>& services, const MetaHudIntent& intent);
    static void Describe(DescriptionOf<MetaHUDModelData>& type);

    void SubscribeToEvents();
    void UnsubscribeToEvents();
    void Update() override;

    ResourceSet ActiveResourceSet() const { return _resourceSetStack.empty() ? nullptr : _resourceSetStack.back(); }
    void ActivateResourceSet(const ResourceSet& set);
    void DeactivateActiveResourceSet();

    Own<StringModel> titleModel;
    Own<BoolModel> showSettingsModel;
    Own<BoolModel> showBackButtonModel, showBackArrowButton, showBackButtonText, showBackButtonHighlight;
    Own<BoolModel> metaHUDVisible{true}, navigationHUDVisible{true}, roundelsVisible{true};
    Own<BoolModel> showPlayerXp{true}, showDiamonds{true}, showGoldenTickets;
    Own<BoolModel> enableStoreButton{true}, enableRewardsPreviewButton{true};

    Own<BoolModel> profileIsUnlocked, playerNameIsSet;
    Own<StringModel> playerName;
    Own<PlayerPortraitModel> playerPortrait;
    Own<IntModel> pipBadges; // number of badges that the player hasn't seen yet
    Own<BoolModel> badgesPipIsVisible;
    Own<SpriteModel> VIPTierIcon;

    Ref<TimerModel> timerModel; // time until the next free entry token
    Own<ArrayModel> resourceModels;
    Own<BoolModel> showCollectHighlight, showMetaCharacterInventoryPip;
    Own<BoolModel> showBuyPip; // whether the store has a gift for the player

private:
    bool ShowsMetaHUD() const;
    void ShowProfile();
    void ShowVIPTier(const FetchedCorvathPlayerStateEvent& fetched);
    void UpdatePips();

    void ListenToVisibility();
    void ListenToTapTips();
    void ShowStoreCategory(const std::string& category);
    void ShowTapTip(const char* id, const std::string& title, const std::string& message);

    void DeactivateResourceSet(const ResourceSet& set);
    void UpdateActiveResourceSet();

    const Ref<ProtoMiscellaneous> _misc;
    const WeakRef<UIManager> _ui;
    const Ref<HudWishes> _wishes;
    // Settings of the lobby itself. Dialogs can override them.
    bool _hasBackButton, _hasNavigation = true, _hasRoundels = true;
    std::vector<ResourceSet> _resourceSetStack; // the HUD shows the last set
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
