#include "slots/network/Requests.h"

#include "engine/device/Http.h"
#include "slots/model/SpinModels.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

QZ_RECORD(SpinResultEventData, WinAmount, BetAmount, WinLevel)

namespace {

using HttpMethod = RequestData::HttpMethod;

std::string PathOf(const SlotGame& game, std::string_view name) {
    return ToLower(game.Configuration.GameData.EndpointKey) + "/" + std::string(name);
}

RequestData Post(const SlotGame& game, std::string_view name, const JsonObject& body) {
    return {.BasePath = PathOf(game, name), .PostData = JsonValue(body).ToJson()};
}

std::optional<RequestData> MakeStateRequest(SlotGame& game, const Words&) {
    return RequestData{.BasePath = PathOf(game, "state"), .Method = HttpMethod::Get};
}

// Resets the totals of the previous spin, because some replies don't set them, and stores the wager.
void PrepareSpinRequest(SlotGame& game) {
    game.Values.Set("TotalPayout", int64_t{0});
    game.Values.Set("UnboostedPayout", {});
    game.Service<WagerController>().KeepSpinWager();
}

std::optional<RequestData> MakeSpinRequest(SlotGame& game, const Words&) {
    const WagerController& wagers = game.Service<WagerController>();
    const GameDataConfig& data = game.Configuration.GameData;
    const int64_t perLine = wagers.GetCurrentWagerPerLine(), side = wagers.GetSideWager();
    PrepareSpinRequest(game);

    JsonObject body;
    if (data.ApplyChargeTiersToWagers || !wagers.ShouldUseLegacyData()) {
        body = {{"FullWager", wagers.GetTotalWager()}, {"FSRT", JsonArray()}};
    } else {
        const bool hasCost = side == 0 && data.ShouldUseCostDescription;
        const int64_t lines = hasCost ? game.Values.Get<int64_t>("CostToPlay") : wagers.GetTotalLines();
        body = {{"SO", JsonArray()}, {"CLP", JsonArray{lines * perLine, lines, perLine}}, {"FSRT", JsonArray()}};
        if (side != 0) body.Set("SW", side * perLine);
    }
    for (const auto& [name, value] : game.Host->SpinRequestParams()) body.Set(name, value);
    return Post(game, "spin", body);
}

std::optional<RequestData> MakeFreeSpinRequest(SlotGame& game, const Words& words) {
    const WagerController& wagers = game.Service<WagerController>();
    const auto required = game.Values.Get<int64_t>("FreeSpinsRequiredWager");
    const JsonArray leftAndTotal{game.Values.Get<int32_t>("FreeSpinsRemaining"),
                                 game.Values.Get<int32_t>("FreeSpinsTotal")};
    PrepareSpinRequest(game);

    if (!wagers.ShouldUseLegacyData())
        return Post(game, Word(words, 0), {{"FullWager", required}, {"FSRT", leftAndTotal}});
    static constexpr int32_t cFreeSpins = 2;
    JsonObject body{{"SO", JsonArray{cFreeSpins}}, {"CLP", JsonArray{required}}, {"FSRT", leftAndTotal}};
    if (wagers.GetSideWager() != 0) body.Set("SW", wagers.GetSideWager() * wagers.GetCurrentWagerPerLine());
    return Post(game, Word(words, 0), body);
}

void AnnounceSpinResult(SlotGame& game) {
    const auto won = game.Values.Get<int64_t>("TotalPayout");
    const auto thresholds = game.Values.Get<ModelStrategies::CelebrationThreshHolds>("WinCelebrationThresholds");
    const int32_t lines = game.Service<WagerController>().GetTotalLines();
    game.Events->DispatchEvent(CoreEvents::SPIN_RESULT_RECEIVED,
                               SpinResultEventData{won, game.Values.Get<int64_t>("LastBetAmount"),
                                                   ModelStrategies::GetEntryForWin(thresholds, won, lines).number});
}

// `words` contains the request's name, its body, an unused word, and "get" or "post".
std::optional<RequestData> MakeGenericRequest(SlotGame& game, const Words& words) {
    if (words.empty()) return std::nullopt;
    const std::string method = ToLower(Word(words, 3, "post")), body = Word(words, 1);
    if (method == "get") return RequestData{.BasePath = PathOf(game, words[0]), .Method = HttpMethod::Get};
    if (method != "post") return std::nullopt;
    return RequestData{.BasePath = PathOf(game, words[0]), .PostData = body.empty() ? "{}" : body};
}

std::optional<RequestData> MakeRawRequest(SlotGame& game, const Words& words) {
    if (words.size() < 2) return std::nullopt;
    return RequestData{.BasePath = PathOf(game, words[0]), .PostData = words[1]};
}

std::optional<RequestData> MakeCheatRequest(SlotGame& game, const Words& words) {
    if (words.empty()) return std::nullopt;
    return RequestData{.BasePath = PathOf(game, "cheat?cheat=" + EscapeUrlPart(words[0]))};
}

template<const char* cName> std::optional<RequestData> MakePickRequest(SlotGame& game, const Words&) {
    return Post(game, cName, {});
}
constexpr char cOffPaid[] = "PickClaimOffPaid", cFreeSpins[] = "PickClaimFreeSpins",
               cSymbolAsWild[] = "PickClaimSymbolAsWild";

constexpr NamedRequest cRequests[] = {
    {"MetaDataNetworkStrategy", "GetMetaData", MakeStateRequest},
    {"SpinNetworkStrategy", "SendSpinRequest", MakeSpinRequest, AnnounceSpinResult},
    {"SpinNetworkStrategy", "SendFreeSpinRequest", MakeFreeSpinRequest, AnnounceSpinResult},
    {"GenericNetworkStrategy", "SendRequest", MakeGenericRequest},
    {"GenericNetworkStrategy", "SendRequest2", MakeRawRequest},
    {"CheatNetworkStrategy", "SendCheatRequest", MakeCheatRequest},
    {"PickNetworkStrategy", "SendPickClaimOffPaidRequest", MakePickRequest<cOffPaid>},
    {"PickNetworkStrategy", "SendPickClaimFreeSpinsRequest", MakePickRequest<cFreeSpins>},
    {"PickNetworkStrategy", "SendPickClaimSymbolAsWildRequest", MakePickRequest<cSymbolAsWild>},
};

} // namespace

std::span<const NamedRequest> AllRequests() { return cRequests; }

const NamedRequest* FindRequest(std::string_view strategy, std::string_view name) {
    const auto* found =
        std::ranges::find_if(cRequests, [&](const auto& r) { return r.strategy == strategy && r.name == name; });
    return found == std::end(cRequests) ? nullptr : found;
}

} // namespace ZodaDerira2
