#include "service/LocalServices.h"

#include "core/config/Json.h"
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "runtime/io/Gzip.h"
#include "runtime/text/Parse.h"
#include "service/Chats.h"
#include "session/GameContent.h"

#include <filesystem>
#include <thread>

namespace Brackwen::Client::Testing {

namespace fs = std::filesystem;

static constexpr std::string_view cStatisticsFolder = "/statistics";
static constexpr size_t cLongestStatistics = 8 << 20; // in bytes; games send a lot after a long time offline

// Files with the most recently used ports. The ports are reused after a restart, so that games find the services again.
static constexpr const char *cPort = "/port", *cAssetPort = "/asset_port";
static int LastPort(const std::string& file) {
    return FileExists(file) ? TryParse<int32_t>(ReadTextFile(file)).value_or(0) : 0;
}

LocalServices::LocalServices(const IClock& clock, const std::string& folder, const std::string& installed)
    : _statistics(folder + "/" + cStatistics),
      _backend({.Clock = clock, .Folder = folder, .Files = StreamingAssets(installed), .Statistics = _statistics}),
      _assets(LastPort(folder + cAssetPort)),
      _http([this](const LoopbackServer::Request& request) { return Reply(request); }, LastPort(folder + cPort)) {
    fs::create_directories(folder);
    Engine::WriteFileWhole(folder + cPort, std::to_string(_http.Port()));
    Engine::WriteFileWhole(folder + cAssetPort, std::to_string(_assets.Port()));
    _backend.Url = Url();
    _loyalty.ChangePlayer = std::bind_front(&Testing::Backend::ChangePlayer, &_backend);
    ServeContent(StreamingAssets(installed));
}

// Makes games download this server's content and texts. A game from another build can't read the content, and tells the
// player that the game is outdated.
void LocalServices::ServeContent(const StreamingAssets& files) {
    const std::string content = files.LoadStreamingAssetText(cContentVersionFile), texts = "texts_" + content;
    const std::vector<uint8_t> bytes = files.LoadStreamingAssetBytes(cContentFile);
    _assets.Serve("/" + content, {bytes.begin(), bytes.end()});
    _assets.Serve("/" + texts, files.LoadStreamingAssetText("Localization/loc_en.txt"));
    _assets.ServeStart(content, texts);
}

std::string LocalServices::Reply(const LoopbackServer::Request& request) {
    if (IsUnreachable) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5)); // no real network fails immediately
        return "";
    }
    const std::string path = request.Target();
    const bool isOfStatistics = path.starts_with(cStatisticsFolder);
    if (isOfStatistics || path.starts_with(_loyalty.cFolder)) {
        try {
            if (!isOfStatistics) return _loyalty.Reply(request);
            if (request.Content.size() > cLongestStatistics) return LoopbackServer::Answer(413, "{}");
            std::string content = request.Content;
            if (ToLower(request.Headers).find("content-encoding: gzip") != std::string::npos) {
                const auto unpacked = DecompressGzip({reinterpret_cast<const uint8_t*>(content.data()), content.size()},
                                                     cLongestStatistics);
                content.assign(unpacked.begin(), unpacked.end());
            }
            const JsonObject answer = _statistics.Answer(path.substr(cStatisticsFolder.size()), content);
            return LoopbackServer::Answer(200, JsonValue(answer).ToJson(), "Accept-Encoding: gzip\r\n");
        } catch (const std::exception&) {
            return LoopbackServer::Answer(400, "{}");
        }
    }
    if (request.Content.size() > Server::ServerHost::cLongestRequest) return LoopbackServer::Answer(413, "{}");
    if (IsStoreOff && request.Content.find("purchase_receipt_verification") != std::string::npos)
        return LoopbackServer::Answer(503, "{}");
    if (path == FailingPath.Get()) return LoopbackServer::Answer(200, R"({"error": "down"})");
    const JsonValue answer = _backend.Answer(path.substr(0, path.find('?')), request.Fields());
    const std::string text = answer.IsNull() ? "" : answer.ToJson();
    if (const auto heard = OnAnswered.Get())
        heard(path, Json::GetValue(answer, "error", Json::GetValue<std::string>(answer, "failure")));
    const int32_t status = answer["error"] == JsonValue(cTalksTooMuch) ? 503 : 200;
    return LostAnswers > 0 && LostAnswers-- > 0 ? "" : LoopbackServer::Answer(status, text);
}

JsonObject LocalServices::Settings() const {
    return {{"opt_server", "force_remote"},
            {"appUrl", Url()},
            {"client_config_url", _assets.Url() + "config"},
            {"qzstats", JsonObject{{"serverUrl", Url() + std::string(cStatisticsFolder)},
                                   {"maxQueuedStats", 1000},
                                   {"batchUploadsMaxSize", 100}}},
            {"qzauth", JsonObject{{"url", Url() + "/accounts"}}},
            {"loyalty_store", JsonObject{{"api_key", _loyalty.cApiKey}}}};
}

void LocalServices::WriteData(const std::string& folder) const {
    static constexpr const char* cSettings = "config.json";
    const fs::path data = Engine::InProject("Data");
    fs::create_directories(folder);
    for (const fs::directory_entry& each : fs::directory_iterator(data)) {
        const fs::path link = fs::path(folder) / each.path().filename(), target = fs::absolute(each.path());
        if (each.path().filename() == cSettings) continue;
        if (fs::is_symlink(link)) {
            if (fs::read_symlink(link) == target) continue;
            fs::remove(link); // the link points to another checkout, which may have been deleted
        }
        fs::create_symlink(target, link);
    }
    JsonObject settings = JsonValue::Parse(ReadTextFile(data / cSettings)).As<JsonObject>();
    for (const auto& [name, value] : Settings()) settings.Set(name, value);
    // For each version, the player's folder records whether the game plays online. These settings use their own version
    // name. Otherwise, a game that is later started in the same folder without the services would still look for them.
    settings.Set("bundleVersion", settings["bundleVersion"].As<std::string>() + "_online");
    Engine::WriteFileWhole(fs::path(folder) / cSettings, JsonValue(settings).ToJson(true));
    const JsonObject store{
        {"serverPath", Url() + std::string(_loyalty.cFolder)}, {"apiKey", _loyalty.cApiKey}, {"attemptAuth", true}};
    Engine::WriteFileWhole(fs::path(folder) / "../loyalty.json", JsonValue(store).ToJson(true));
}

} // namespace Brackwen::Client::Testing
