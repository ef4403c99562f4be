#pragma once
// The season pass's badge in the lobby. A tap ("Goto", or "show_tap_tip" on the badge's lock) opens the pass. If the
// pass is locked, a tip shows the required level instead.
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

    Own<FloatModel> _eventZidorPassProgress; // progress to the next milestone or bonus tier; at least 1 if reached
    Own<BoolModel> ActiveBadge;              // true if there is something to claim
    Own<BoolModel> ActiveLock, ActiveNewSeason;
    Own<StringModel> LastDayText;
    Own<IntModel> levelUnlocked;

private:
    void Refresh();
    void OpenPass();
    void ExplainLock() const;

    const MetaServices _services;
    const Ref<IDeepLinks> _links; // may be null
    const Ref<ZidorPassManager> _pass;
    const Ref<DynamicAssetDownloadManager> _downloads; // may be null
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

// Announces a new season next to the badge for a few seconds, once per device. Waits until nothing covers the lobby and
// no popup is about to open. If anything except the pass covers the lobby before the time is up, the announcement is
// shown again.
class NewSeasonBadge final : public Component {
public:
    static void Describe(DescriptionOf<NewSeasonBadge>& type);
    void Update() override;
    void Disabled() override { Hide(); }

private:
    bool ShouldShow() const;
    void Hide();

    Ref<ZidorPassManager> _pass;
    Ref<Engine::Preferences> _preferences;
    Ref<UIActionRegistry> _actionRegistry;
    WeakRef<BrackwenStackPanelManager> _panels;
    Ref<ToasterManager> _toasts; // paused while popups are open or about to open
    float _seconds = 0;          // how long the announcement has been visible
};

} // namespace Brackwen::Client
