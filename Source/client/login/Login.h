#pragma once
// The steps of the login. LoginFlow.cpp defines their order. Each step relies on the previous ones.
//
//     services.AddSingle<LoginFlow>(CreateLoginFlow);
//     co_await services.Resolve<LoginFlow>()->RunAsync();        // afterwards, the player's simulation is hosted
//
// Offline, the server runs in the same process, and the login doesn't need a network connection.
#include "client/boot/PlayersGame.h"
#include "session/LoginFlow.h"
#include "session/LoginServices.h"

namespace Brackwen::Client {

QZ_EXCEPTION(ProtoDataLoadException, Exception, "The content can't be loaded.");

class Login final : public Object {
public:
    explicit Login(Container& services);

    // Version name for the files that were installed with the game.
    static constexpr std::string_view cInstalledVersion = "_dev_load_local_";

    bool IsOnline() const noexcept { return _isOnline; }

    Task<> RetrieveClientConfig();
    Task<> InitializePurchases();
    Task<> Authenticate();

    // LoginFiles.cpp
    Task<> LoadInitialAssets();
    Task<> LoadTexts();
    Task<> LoadContent();
    Task<> InitializePatches();

    // LoginSession.cpp
    Task<> PopulateCommandHandlers();
    Task<> StartOfflineServer();
    Task<> CreateSession();
    Task<> AnnounceSession();
    Task<> LoadAndHostPlayer();
    Task<> ReportSession();
    Task<> InitializeAudio();
    Task<> LoadSessionAssets();
    Task<> InitializeSessionSystems();

    // Optional steps. The game can start without them.
    Task<> FetchPassProgress();
    Task<> FetchOfferAttributes();
    Task<> CheckForDeepLink();
    Task<> WaitForProducts();
    Task<> StartPreload();

private:
    struct FileSizes {
        int64_t downloaded = 0, installed = 0;
    };
    // Processes the content of a file. Returns false if the content is invalid.
    using ReadContent = std::function<bool(std::vector<uint8_t> content)>;

    Ref<Container> Services() const { return _services.Lock(); }
    template<class T> Ref<T> Find() const { // null if there is no such service
        return Services()->TryResolve<T>();
    }

    void ShowWaiting(bool isWaiting) const;
    Task<> FetchClientConfig();
    Task<std::string> FetchClientConfigText(std::string url);
    Task<> FetchTexts();
    Task<std::string> FetchTexts(QzLocale locale);
    Task<> FetchContent(std::shared_ptr<FileSizes> sizes);
    void KeepFilesInCache();
    Task<> ReadVersion(std::string version, ReadContent read);
    Ref<IMetaServerSession> Session() const { return _game->Game.Sessions->Session(); }

    const WeakRef<Container> _services;
    const Ref<PlayersGame> _game;
    const bool _isOnline;

    Ref<ClientConfig> _config;
    AuthenticationData _account;
    Task<> _initialAssets, _content;
};

Ref<LoginFlow> CreateLoginFlow(Container& services);

} // namespace Brackwen::Client
