#pragma once
// All services of the game, on this machine: each game that has its settings can sign in, and meets the others.
//
//     LocalServices services(clock, folder, "installed");
//     services.WriteData(folder + "/Data");                 // for games that start in the folder
//     services.AddSettings(*config);                        // or for one that the test makes
//     services.Backend().Rooms().Frame();                   // again and again, if rounds are played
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
    // The folder is the backend's. What is there goes on.
    LocalServices(const IClock& clock, const std::string& folder, const std::string& installed);

    const std::string& Url() const noexcept { return _http.Url(); }
    Testing::Backend& Backend() noexcept { return _backend; }

    // The project's data, but for the settings, which lead here.
    void WriteData(const std::string& folder) const;
    void AddSettings(Config::QzConfig& config) const { config.Merge(Settings()); }

    static constexpr const char* cStatistics = "statistics.txt"; // in the folder: Statistics.h

    // The reason is empty if the answer was yes.
    Guarded<std::function<void(const std::string& path, const std::string& reason)>> Heard;
    std::atomic<int32_t> LostAnswers = 0; // so many get lost, though what was asked for is done
    Guarded<std::string> Down;            // what is asked for at this path can't be had
    std::atomic<bool> IsGone = false;     // nobody gets any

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
