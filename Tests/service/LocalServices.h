#pragma once
// Runs all of the game's services on this machine. Games that use their settings can sign in, and their players can
// play together.
//
//     LocalServices services(clock, folder, "installed");
//     services.WriteData(folder + "/Data");                 // for games that are started in the folder
//     services.AddSettings(*config);                        // for a game that the test creates itself
//     services.Backend().Rooms().Frame();                   // must be called regularly if rounds are played
#include "client/fixtures/AssetStage.h"
#include "core/config/QzConfig.h"
#include "engine/Guarded.h"
#include "loyalty/LoyaltyService.h"
#include "service/Backend.h"
#include "service/Statistics.h"

namespace Brackwen::Client::Testing {

using Engine::Testing::Guarded;

class LocalServices {
public:
    // The backend stores its records in `folder`, and keeps existing ones.
    LocalServices(const IClock& clock, const std::string& folder, const std::string& installed);

    const std::string& Url() const noexcept { return _http.Url(); }
    Testing::Backend& Backend() noexcept { return _backend; }

    // Links the project's data into `folder`, and writes settings that point to these services.
    void WriteData(const std::string& folder) const;
    void AddSettings(Config::QzConfig& config) const { config.Merge(Settings()); }

    static constexpr const char* cStatistics = "statistics.txt"; // name of the file in `folder`, see Statistics.h

    // Called after each request to the backend. `reason` is empty if the request succeeded.
    Guarded<std::function<void(const std::string& path, const std::string& reason)>> OnAnswered;
    std::atomic<int32_t> LostAnswers = 0;    // number of upcoming requests that are processed, but not answered
    Guarded<std::string> FailingPath;        // requests to this path fail
    std::atomic<bool> IsUnreachable = false; // if true, no request is answered
    std::atomic<bool> IsStoreOff = false;    // if true, the platform's store can't verify receipts

private:
    void ServeContent(const StreamingAssets& files);
    std::string Reply(const LoopbackServer::Request& request);
    JsonObject Settings() const;

    Statistics _statistics;
    Testing::Backend _backend;
    AssetServer _assets;
    Orvenna::Testing::LoyaltyService _loyalty;
    const LoopbackServer _http;
};

} // namespace Brackwen::Client::Testing
