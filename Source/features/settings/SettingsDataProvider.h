#pragma once
// The player's settings and profile. Changes take effect immediately.
//
//     panels->ActivatePanel("SettingsDialog", UILayerId::LocalPopupLayer5, SettingsDialog::Providers(false));
//
//     {"type": "SliderControl", "DataKey": "Settings.MusicVolume"}
//     {"type": "ToggleControl", "DataKey": "Settings.VibrationsEnabled"}
//
// "open_init_social" on "Settings" lets players choose their name, "help" opens the support page.
#include "core/events/Subscriber.h"
#include "engine/device/Preferences.h"
#include "features/MetaDataProvider.h"
#include "features/people/People.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

// The device's notification settings, a service in the container. If there is none, the player isn't offered a switch.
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
    Own<BoolModel> TabletModeAllowed; // the screen is wide enough, or the mode is on already
    Own<FloatModel> SpacingLayout;    // the space between the lines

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
    void Listen();
    void Keep(const char* key, bool isOn) { _preferences->SetInt(_application + key, isOn); }

    const MetaServices _services;
    const Ref<Engine::Preferences> _preferences;
    const Ref<INotificationSettings> _notifications; // may be null
    const std::string _application;                  // the prefix of this game's keys in the preferences
    Subscriber _subscriber;
};

class SettingsDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<SettingsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a SettingsIntent
    void OnAdd() override;
    void OnRemove() override;

    Ref<SettingsModelData> Settings;

private:
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
