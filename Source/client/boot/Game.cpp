#include "client/boot/Game.h"

#include "client/boot/ClientInstaller.h"
#include "client/boot/EngineErrorLogger.h"
#include "client/boot/Features.h"
#include "client/boot/PlayersGame.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "core/reflection/EnumTraits.h"
#include "engine/device/Device.h"
#include "engine/ui/Label.h"
#include "engine/ui/Types.h"
#include "game/EventDomains.h"
#include "runtime/tasks/UnseenFailures.h"
#include "runtime/text/Strings.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/assets/AssetManager.h"
#include "session/GameContent.h"
#include "session/diagnostics/ExceptionManager.h"
#include "session/offline/OfflineMetaServerSession.h"
#include "session/offline/OfflineRemoteServer.h"

namespace Brackwen::Client {

using Utils::BufferedChannelLogger;

// `world` is declared first so that it is destroyed last. Services and screens still use it while they are destroyed.
struct Game::RunningClient {
    explicit RunningClient(const IClock& clock) : world(clock) {}

    World world;
    Ref<Screen> device;
    Ref<Container> services = New<Container>();
    Handle<Main> main;
};

static std::optional<LoggingLevel> LevelIn(const QzConfig& section, std::initializer_list<const char*> keys) {
    for (const char* key : keys)
        for (const Enumerator& level : EnumTraits<LoggingLevel>::Values())
            if (EqualsIgnoringCase(level.name, section.GetValue<std::string>(key)))
                return static_cast<LoggingLevel>(level.value);
    return std::nullopt;
}

// Creates the log buffer for failure reports and the console logger, each with its own log level. The console's
// configuration key is "morvane".
static Ref<EngineErrorLogger> CreateLogger(const QzConfig& logging) {
    const LoggingLevel byDefault = LevelIn(logging, {"default_log_level"}).value_or(LoggingLevel::Error);
    const auto levelOf = [&](const char* sink) {
        return LevelIn(*logging.GetValueAsBuildConfig(sink), {"opt_log_level", "default_log_level"})
            .value_or(byDefault);
    };
    QzLogger::BufferedLogger =
        New<BufferedChannelLogger>(levelOf("buffered"), BufferedChannelLogger::DefaultBufferSize);
    const auto logger = New<EngineErrorLogger>(QzLogger::BufferedLogger, levelOf("morvane"));
    QzLogger::DefaultLogger = New<RemoteServerLogger>(logger);
    return logger;
}

static void RegisterTypesOnce(const std::string& installedFiles) {
    static const bool isRegistered = [&] {
        RegisterStoredTypes(StreamingAssets(installedFiles));
        RegisterUITypes();
        RegisterAnimationTypes();
        RegisterFeatureTypes();
        return true;
    }();
    static_cast<void>(isRegistered);
}

// Loads the installed texts in the player's language. They are used until the login has loaded the current texts.
static void LoadBuiltInTexts(const StreamingAssets& files) {
    LocalizedString::Table().Clear();
    const std::string language = Engine::Device::ThisOne().Language;
    const QzLocale locale = LocalizationUtils::PrefixToLocale(language.substr(0, 2));
    if (locale == QzLocale::English) return;
    try {
        const std::string path = Format("Localization/loc_{0}.txt", LocalizationUtils::LocaleToPrefix(locale));
        if (files.Has(path)) LocalizedString::LoadLocFromCSV(files.LoadStreamingAssetText(path));
        BuiltInLocStrings::SynchronizeStrings();
    } catch (const std::exception& failure) {
        QzLogger::LogError("Main", "Error loading locale {0}: {1}", locale, failure.what());
    }
}

// Reports unobserved task failures. The handler only holds a weak reference to the services, because tasks can fail
// before the client is complete or after it has been destroyed.
static void ReportUnseenFailures(const WeakRef<Container>& services) {
    SetUnseenFailureHandler([services, mainThread = std::this_thread::get_id()](const std::exception_ptr& failure) {
        const Ref<Container> client = std::this_thread::get_id() == mainThread ? services.Lock() : nullptr;
        if (client && client->Has<UIManager>())
            client->Resolve<ExceptionManager>()->HandleException(failure, ExceptionPresentation::Minor);
        else
            QzLogger::LogError("Exception", "{0}", MessageOf(failure));
    });
}

Game::Game(IClock& clock, GameSettings settings)
    : _clock(clock), _settings(std::move(settings)), _config(QzConfig::CreateFromFile(_settings.data + "/config.json")),
      _files(_settings.data), _screens(_settings.data + "/screens/"),
      _animations(_settings.data + "/animations/", _screens.Fields) {
    _screens.Fields.SetLoader<Picture>([this](const std::string& name) { return _files.TryPicture(name); });
    _logger = CreateLogger(*_config->GetValueAsBuildConfig("logging"));
    if (_config->IsEmpty()) QzLogger::LogError("Config", "{0} is missing, or isn't valid JSON.", _config->Path());
    RegisterTypesOnce(_settings.installed);
    StartClient(0);
}

Game::~Game() {
    Client().OnQuit();
    EndClient();
    SetUnseenFailureHandler(nullptr);
    QzLogger::DefaultLogger = nullptr;
}

void Game::StartClient(int32_t restartCount) {
    LoadBuiltInTexts(StreamingAssets(_settings.installed));
    _runningClient = std::make_unique<RunningClient>(_clock);
    World& world = _runningClient->world;
    const Ref<Container>& services = _runningClient->services;
    ReportUnseenFailures(services);
    world.Inject = [services = WeakRef<Container>(services)](Component& component) {
        services.Lock()->Inject(component);
        auto* label = dynamic_cast<Engine::Label*>(&component); // the template's text is in English
        if (label && !label->_isPlain) label->_text = Translated(label->_text);
    };
    _runningClient->device = New<Screen>(_files, _settings.size);
    world.Root().Add(_runningClient->device);
    InstallClient(*services, {.clock = _clock,
                              .world = world,
                              .config = _config,
                              .templates = _screens,
                              .files = _files,
                              .animations = _animations,
                              .installedFiles = _settings.installed,
                              .playerFolder = _settings.player,
                              .quit = [this] { _hasQuit = true; },
                              .sound = _settings.sound,
                              .isForTesters = _settings.isForTesters});
    const auto main = New<Main>(
        services, [this] { _isRestarting = true; }, restartCount);
    _runningClient->main = main.Get();
    services->AddInstance<Main, IGameRestart>(main);
    if (_settings.install) _settings.install(*services);
    _logger->CrashReporter = services->TryResolve<ICrashReporter>();
    OpenBootScene(*services, world, _screens);
    world.Root().Add(main);
    main->Boot();
}

void Game::Frame() {
    _runningClient->world.Frame(&Device().Input, &Device().Output);
    if (_isRestarting && !_hasQuit) RestartClient();
}

bool Game::HasBackgroundWork() const {
    const auto& offline = Services().Resolve<PlayersGame>()->OfflineSession;
    return _files.IsReading() || (offline && offline->IsServerWorking()) ||
           (Services().Has<AssetManager>() && Services().Resolve<AssetManager>()->Content->Worker().IsWorking());
}

// The tasks of screens don't have to be cancelled. They end with the world, even if they start while the screens are
// being destroyed.
void Game::EndClient() {
    Services().Resolve<PlayersGame>()->Finish();
    _runningClient.reset();
    for (const auto& domain : {Sim::SimEventDomains::Meta(), Sim::SimEventDomains::ZidorSim(),
                               Sim::SimEventDomains::ZidorRoomSim(), Sim::ClientEventDomains::Presentation()})
        domain->RemoveAllSubscriptions();
}

void Game::RestartClient() {
    _isRestarting = false;
    const Vec2 size = Device().Size;
    const int32_t count = Client().RestartCount();
    EndClient();
    QzLogger::LogNormal("AppStateChangedEvent", "[Application] Scenes are unloaded");
    StartClient(count);
    Device().SetSize(size);
    Client().PublishStateChange(AppStateChange::Restarted);
}

Screen& Game::Device() const { return *_runningClient->device; }
Main& Game::Client() const { return *_runningClient->main; }
Container& Game::Services() const { return *_runningClient->services; }

} // namespace Brackwen::Client
