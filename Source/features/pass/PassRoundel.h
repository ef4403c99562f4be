#pragma once
// The badge of the season pass in the lobby. "Goto" opens the pass; before the player has the level for it,
// "show_tap_tip" explains it.
//
//     {"type": "RelativeBindingContainer"}, {"type": "NewSeasonBadge"}, {"type": "ImageFillBinder", "DataKey": "._eventZidorPassProgress"}
#include "engine/device/Preferences.h"
#include "features/lobby/EventHUDItemModel.h"
#include "features/pass/ZidorPassManager.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class BrackwenStackPanelManager;
class ToasterManager;

class ZidorPassRoundelItemModel final : public EventHUDItemModel {
public:
    ZidorPassRoundelItemModel(const MetaServices& services, const Ref<IDeepLinks>& links,
                              const Ref<ZidorPassManager>& pass, // a season must be running
                              Ref<DynamicAssetDownloadManager> downloads);
    static void Describe(DescriptionOf<ZidorPassRoundelItemModel>& type);
    void OnAdd() override;
    void OnRemove() override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<FloatModel> _eventZidorPassProgress; // to the next milestone or tier: 1 if reached, more if a full tier waits
    Own<BoolModel> ActiveBadge;              // there is something to claim
    Own<BoolModel> ActiveLock, ActiveNewSeason;
    Own<StringModel> LastDayText;
    Own<IntModel> levelUnlocked;

private:
    void Refresh();
    void OpenPass();
    void ExplainLock() const;

    const MetaServices _services;
    const Ref<IDeepLinks> _links; // may be missing
    const Ref<ZidorPassManager> _pass;
    const Ref<DynamicAssetDownloadManager> _downloads; // may be missing
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

// Beside the badge: announces a new season for some seconds, once on each device, when nothing hides the lobby and no
// popup is about to. If anything but the pass hides it before the time is up, it comes again.
class NewSeasonBadge final : public Component {
public:
    static void Describe(DescriptionOf<NewSeasonBadge>& type);
    void Update() override;
    void Disabled() override { Hide(); }

private:
    bool IsTimeForIt() const;
    void Hide();

    Ref<ZidorPassManager> _pass;
    Ref<Engine::Preferences> _preferences;
    Ref<UIActionRegistry> _actionRegistry;
    WeakRef<BrackwenStackPanelManager> _panels;
    Ref<ToasterManager> _toasts; // paused until the last of several popups has closed
    float _seconds = 0;          // how long it has been shown
};

} // namespace Brackwen::Client
