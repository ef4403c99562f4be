#include "features/settings/SettingsDataProvider.h"

#include "core/config/QzConfig.h"
#include "engine/ui/Screen.h"
#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "features/services/sdk/QzHelpshiftManager.h"
#include "features/settings/GlobalDataProviders.h"
#include "features/settings/IVibrator.h"
#include "game/HardCodedStrings.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/ui/root/UIManager.h"
#include "session/accounts/IAuthService.h"
#include "session/accounts/QzFacebookAuthProvider.h"

#include <cmath>

namespace Brackwen::Client {

static constexpr float cTabletRatio = 0.6666f;                    // a tablet's minimum aspect ratio (width / height)
static constexpr float cNormalSpacing = 16, cTabletSpacing = 1.5; // space between the dialog's lines

QZ_SCREEN_DATA(SettingsModelData, NamedModelCollection, MusicVolume, SFXVolume, NotificationsEnabled, VibrationsEnabled,
               TabletMode, BatterySaver, NotificationsAvailable, VibrationsAvailable, TabletModeAllowed, SpacingLayout,
               BundleVersion, ServerVersion, PlayerName, PlayerTitle, QzID, PlayerLevel, PlayerPortrait,
               PlayerLevelProgression, CanChangeName, IsGameplayState, IsLoggedIntoFacebook, ShowFacebookLogin,
               HelpAvailable, DeleteAccountTitle)

SettingsModelData::SettingsModelData(const MetaServices& services, Container& container, bool isGameplayState)
    : IsGameplayState(isGameplayState),
      DeleteAccountTitle(services.Text(HardCodedProtoIDs::Strings::DeleteAccountTitle)), _services(services),
      _preferences(container.Resolve<Engine::Preferences>()),
      _notifications(container.TryResolve<INotificationSettings>()),
      _keyPrefix(container.Resolve<Config::QzConfig>()->GetValue<std::string>("bundleIdentifier")) {
    ShowVolumes();
    ShowDevice(container);
    ShowPlayer();
    ShowAccount(container);
    ListenToChanges();
}

static int32_t PercentOf(float volume) { return static_cast<int32_t>(std::lround(volume * 100)); }

void SettingsModelData::ShowVolumes() {
    MusicVolume->Current->SetUntyped(PercentOf(_services.Audio->GetMusicVolume()));
    SFXVolume->Current->SetUntyped(PercentOf(_services.Audio->GetEffectsVolume()));
}

void SettingsModelData::ShowDevice(Container& container) {
    const Engine::Vec2 size = Engine::Screen::Of(*container.Resolve<UIManager>()).Size;
    const bool isTablet = size.x / size.y >= cTabletRatio;
    TabletMode->Set(_preferences->GetInt(_keyPrefix + EnginePrefsDrivenConfig::cTabletMode_PrefKeyEnd, isTablet) == 1);
    TabletModeAllowed->Set(isTablet || TabletMode->Value());
    SpacingLayout->Set(TabletModeAllowed->Value() ? cTabletSpacing : cNormalSpacing);
    VibrationsAvailable->Set(container.Has<IVibrator>());
    VibrationsEnabled->Set(WantsVibrations(*_preferences, *container.Resolve<Config::QzConfig>()));
    NotificationsAvailable->Set(static_cast<bool>(_notifications));
    NotificationsEnabled->Set(_notifications && _notifications->IsEnabled());
    const auto config = container.Resolve<Config::QzConfig>();
    BundleVersion->Set(config->GetValue<std::string>("bundleVersion"));
    HelpAvailable->Set(container.Resolve<QzHelpshiftManager>()->IsAvailable());
    const std::string& server = _services.Player->ServerVersion;
    ServerVersion->Set(server.substr(server.rfind('-') + 1)); // the whole string if there is no '-'
}

void SettingsModelData::ShowPlayer() {
    const Sim::Meta::Player& player = *_services.Player->Player();
    PlayerName->Set(player.Name());
    PlayerTitle->Set(player.Title());
    PlayerLevel->Set(player.Level());
    PlayerPortrait->Set(*_services.Player->Player(), *_services.Resolver);
    ShowLevelProgress(*PlayerLevelProgression, player);
    QzID->Set(std::to_string(player.QzID()));
    CanChangeName->Set(!player.IsNameSet());
}

void SettingsModelData::ShowAccount(Container& container) {
    const std::string provider = container.Resolve<IAuthService>()->GetCurrentAuthProvider();
    IsLoggedIntoFacebook->Set(provider == QzFacebookAuthProvider::cName);
    ShowFacebookLogin->Set(IsLoggedIntoFacebook->Value() ||
                           (provider == QzAuth::cGuest && container.Resolve<FacebookSDKManager>()->IsAvailable()));
}

void SettingsModelData::ListenToChanges() {
    using Self = SettingsModelData;
    MusicVolume->OnCurrentChanged.Add(WeakDelegate(this, [](Self& self) {
        const float volume = self.MusicVolume->Current->AsFloat() / 100;
        self._services.Audio->SetMusicVolume(volume);
        self._preferences->SetFloat("musicVolume", volume);
    }));
    SFXVolume->OnCurrentChanged.Add(WeakDelegate(this, [](Self& self) {
        const float volume = self.SFXVolume->Current->AsFloat() / 100;
        self._services.Audio->SetEffectsVolume(volume);
        self._preferences->SetFloat("sfxVolume", volume);
    }));
    VibrationsEnabled->OnToggle.Add(WeakDelegate(this, [](Self& self, bool isOn) {
        self.SavePreference(EnginePrefsDrivenConfig::cVibration_PrefKeyEnd, isOn);
    }));
    TabletMode->OnToggle.Add(WeakDelegate(this, [](Self& self, bool isOn) {
        self.SavePreference(EnginePrefsDrivenConfig::cTabletMode_PrefKeyEnd, isOn);
    }));
    BatterySaver->OnToggle.Add(WeakDelegate(this, [](Self& self, bool) { // battery saving is always on
        self.SavePreference("_batterySaver", true);
        self._services.Actions->TryTriggerAction("battery_saver_toggled");
    }));
    if (_notifications)
        NotificationsEnabled->OnToggle.Add(
            WeakDelegate(this, [](Self& self, bool isOn) { self._notifications->SetEnabled(isOn); }));

    const auto& player = _services.Player->EventDispatcher();
    _subscriber.SubscribeGlobal(player, [this](const PlayerNamedEvent&) { ShowPlayer(); });
    _subscriber.SubscribeGlobal(player, [this](const PlayerTitleChangedEvent&) { ShowPlayer(); });
    _subscriber.SubscribeGlobal(player, [this](const PlayerPortraitChangedEvent&) { ShowPlayer(); });
}

bool SettingsModelData::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "open_init_social") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    _services.Panels().Open<InitSocialMessageBoxDataProvider>(New<InitSocialIntent>());
    return true;
}

QZ_SCREEN_DATA(SettingsDataProvider, MetaDataProvider, Settings)

void SettingsDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto settings = intent.As<SettingsIntent>())
        Settings = New<SettingsModelData>(Services(), *_container.Lock(), settings->isGameplayState);
}

void SettingsDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    _actions.On(Services().Actions, "help", this,
                [](SettingsDataProvider& self) { self._container.Lock()->Resolve<QzHelpshiftManager>()->OpenFAQ(); });
}

void SettingsDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

} // namespace Brackwen::Client
