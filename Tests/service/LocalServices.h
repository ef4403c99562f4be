#pragma once
// All services of the game, on this machine. Every game that has their settings can sign in, and meets the others.
//
//     LocalServices services(clock, folder, "installed");
//     services.WriteData(folder + "/Data");                 // for games that start in the folder
//     services.AddSettings(*config);                        // or for one that the test creates
//     services.Backend().Rooms().Frame();                   // regularly, if rounds are played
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
    // The backend keeps its records in `folder`, and continues with those that it finds there.
    LocalServices(const IClock& clock, const std::string& folder, const std::string& installed);

    const std::string& Url() const noexcept { return _http.Url(); }
    Testing::Backend& Backend() noexcept { return _backend; }

    // Writes the project's data, with settings that lead to these services.
    void WriteData(const std::string& folder) const;
    void AddSettings(Config::QzConfig& config) const { config.Merge(Settings()); }

    static constexpr const char* cStatistics = "statistics.txt"; // the file's name in `folder`, see Statistics.h

    // Called after each request. The reason is empty if it succeeded.
    Guarded<std::function<void(const std::string& path, const std::string& reason)>> Heard;
    std::atomic<int32_t> LostAnswers = 0; // how many of the next answers get lost, though the requests are done
    Guarded<std::string> Down;            // requests to this path fail
    std::atomic<bool> IsGone = false;     // no request is answered
    std::atomic<bool> IsStoreOff = false; // the platform's store can't check receipts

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
