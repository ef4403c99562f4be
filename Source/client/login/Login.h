#pragma once
// The steps of the login. LoginFlow.cpp beside it has their order; each step relies on those before it.
//
//     services.AddSingle<LoginFlow>(CreateLoginFlow);
//     co_await services.Resolve<LoginFlow>()->RunAsync();        // from then on the player's simulation is hosted
//
// Offline the player's server is in this process, and nothing here needs a network.
#include "client/boot/PlayersGame.h"
#include "session/LoginFlow.h"
#include "session/LoginServices.h"

namespace Brackwen::Client {

QZ_EXCEPTION(ProtoDataLoadException, Exception, "The content can't be loaded.");

class Login final : public Object {
public:
    explicit Login(Container& services);

    // Stands for the version that was installed with the game.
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

    // Extras that the game doesn't need to begin.
    Task<> FetchPassProgress();
    Task<> FetchOfferAttributes();
    Task<> CheckForDeepLink();
    Task<> WaitForProducts();
    Task<> StartPreload();

private:
    struct FileSizes {
        int64_t downloaded = 0, installed = 0;
    };
    // Returns whether the content can be used.
    using ReadContent = std::function<bool(std::vector<uint8_t> content, bool isDownloaded)>;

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
    void KeepVersions();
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
