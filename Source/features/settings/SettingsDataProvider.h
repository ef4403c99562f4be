#pragma once
// The player's settings and profile. Changes take effect immediately.
//
//     panels->ActivatePanel("SettingsDialog", UILayerId::LocalPopupLayer5, SettingsDialog::Providers(false));
//
//     {"type": "SliderControl", "DataKey": "Settings.MusicVolume"}
//     {"type": "ToggleControl", "DataKey": "Settings.VibrationsEnabled"}
//
// The action "open_init_social" on "Settings" opens the dialog for the player's name. "help" opens the support page.
#include "core/events/Subscriber.h"
#include "engine/device/Preferences.h"
#include "features/MetaDataProvider.h"
#include "features/people/People.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

// The device's notification settings. If the container has no such service, the settings have no switch for them.
class INotificationSettings {
public:
    virtual ~INotificationSettings() = default;
    virtual bool IsEnabled() const = 0;
    virtual void SetEnabled(bool isEnabled) = 0;
};

class SettingsModelData final : public NamedModelCollection {
public:
    SettingsModelData(const MetaServices& services, Container& container, bool isGameplayState);
    static void Describe(DescriptionOf<SettingsModelData>& type);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<BoundedNumberModel> MusicVolume{0, 100, 100}, SFXVolume{0, 100, 100};
    Own<ToggleModel> NotificationsEnabled, VibrationsEnabled, TabletMode, BatterySaver{true};
    Own<BoolModel> NotificationsAvailable, VibrationsAvailable;
    Own<BoolModel> TabletModeAllowed; // true if the screen is wide enough or the mode is already on
    Own<FloatModel> SpacingLayout;    // space between the dialog's lines

    Own<StringModel> BundleVersion, ServerVersion;
    Own<StringModel> PlayerName, PlayerTitle, QzID;
    Own<IntModel> PlayerLevel;
    Own<PlayerPortraitModel> PlayerPortrait;
    Own<BoundedNumberModel> PlayerLevelProgression{0, 1, 0};
    Own<BoolModel> CanChangeName, IsGameplayState;

    Own<BoolModel> IsLoggedIntoFacebook, ShowFacebookLogin;
    Own<BoolModel> HelpAvailable;
    Own<StringModel> DeleteAccountTitle;

private:
    void ShowVolumes();
    void ShowDevice(Container& container);
    void ShowPlayer();
    void ShowAccount(Container& container);
    void ListenToChanges();
    void SavePreference(const char* key, bool isOn) { _preferences->SetInt(_keyPrefix + key, isOn); }

    const MetaServices _services;
    const Ref<Engine::Preferences> _preferences;
    const Ref<INotificationSettings> _notifications; // may be null
    const std::string _keyPrefix;                    // the prefix of this game's keys in the preferences
    Subscriber _subscriber;
};

class SettingsDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<SettingsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a SettingsIntent
    void OnAdd() override;
    void OnRemove() override;

    Ref<SettingsModelData> Settings;

private:
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
