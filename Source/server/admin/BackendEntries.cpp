// The server calls for the backend and its tools. They describe the content and the players, and erase players.
#include "content/patches/InvalidDCCVersionException.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/clubs/Guild.h"
#include "game/clubs/GuildViews.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/offers/ProtoTacticalOffer.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/store/IAPPersistence.h"
#include "server/ServerHost.h"
#include "server/actions/ClubErasure.h"
#include "server/actions/ServerActionHandler.h"
#include "server/admin/SegmentationTools.h"

namespace Brackwen::Server {

namespace IDs = HardCodedProtoIDs;

std::string ServerHost::GetSegmentationData() {
    return Answer("", [&]() -> ResultEnvelope {
        RequireStarted();
        const ResultEnvelope answer{.data = DescribeSegmentation(*_versions->Store->GetDefault())};
        const std::string data = answer.data.ToJson(), result = JsonValue(answer.ToJson()).ToJson();
        for (Text line : {Text("Segmentation Data: "), Text(data), Text("Result:"), Text(result)})
            QzLogger::LogNormal("DLLExports", "{0}", line);
        return answer;
    });
}

std::string ServerHost::ValidateSegmentationTree(Text) {
    return Answer("", []() -> ResultEnvelope { return {.data = true}; });
}

std::string ServerHost::GetBackendServicesConfig() {
    return Answer("", [] {
        QzLogger::LogDebug("", "Inside GetBackendServicesConfig!!");
        const JsonObject sampled{{"guilds", JsonObject()}, {"social_player_profile", JsonObject()}};
        constexpr int32_t cFiveYearsInSeconds = 5 * 365 * 24 * 60 * 60;
        return ResultEnvelope::Plain({{"data", JsonObject{{"sampler", JsonObject{{"types", sampled}}},
                                                          {"player_default_ttl_secs", cFiveYearsInSeconds}}}});
    });
}

// Returns the events that operators can schedule.
std::string ServerHost::GetScheduledValueData() {
    return Answer("", [&]() -> ResultEnvelope {
        RequireStarted();
        JsonObject events;
        if (const auto all = _versions->Store->GetDefault()->GetOrDefaultByID<ProtoCollection<ProtoScheduledEvent>>(
                IDs::ScheduledEvents))
            for (const Ref<ProtoScheduledEvent>& event : *all)
                events.Set(event->ProtoPath(), event->ToSchedulingJson());
        return {.data = events};
    });
}

std::string ServerHost::GetOfferData() {
    return Answer("", [&]() -> ResultEnvelope {
        RequireStarted();
        JsonObject descriptions;
        const auto offers = _versions->Store->GetDefault()->GetOrDefaultByID<ProtoCollection<ProtoTacticalOffer>>(
            IDs::TacticalOffersCategory);
        if (offers)
            for (const Ref<ProtoTacticalOffer>& offer : *offers) {
                const std::string& text = offer->AdminDescription;
                descriptions.Edit().Add(std::string(offer->ProtoName()),
                                        JsonObject{{"desc", text.empty() ? "<no admin_desc>" : text}});
            }
        return {.data = descriptions};
    });
}

static JsonObject AttributesOf(const MetaSimulation& sim) {
    const auto amountOf = [&](int32_t resource) {
        const Ref<Resource> found = sim.Resources()->Find(resource);
        return std::to_string(found ? found->Current() : 0);
    };
    const auto maxPurchase = sim.IAPPersistence()->MaxOfAVGAndLastPurchase(sim.GetAVGPurchaseFormula());
    return {{"Name", sim.Player()->Name()},
            {"QZID", std::to_string(sim.Player()->QzID())},
            {"Level", std::to_string(sim.Player()->Level())},
            {"DaysPlayed", std::to_string(sim.TotalDaysPlayed)},
            {"Join", TextOf(sim.InitialSessionDate)},
            {"Last", TextOf(sim.LatestSessionDate)},
            {"ClientVersion", sim.ClientVersion},
            {"ServerVersion", sim.ServerVersion},
            {"Gold", amountOf(IDs::Resources::Diamonds)},
            {"Stamina", amountOf(IDs::Resources::Chips)},
            {"BelwickPoints", amountOf(IDs::Resources::BelwickPoints)},
            {"ClubZidorBall", amountOf(IDs::Resources::ClubZidorBall)},
            {"LP", amountOf(IDs::Resources::LP)},
            {"MaxOfAVGAndLastPurchase", TextOf(maxPurchase)}};
}

std::string ServerHost::GetPlayerAttributesData(Text state) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        try {
            OpenStored(state);
            return ResultEnvelope::Plain(AttributesOf(Sim()));
        } catch (const DCC::Shared::InvalidDCCVersionException&) {
            throw;
        } catch (...) {
            return ResultEnvelope::Plain(ResultEnvelope::UnreadableState());
        }
    });
}

std::string ServerHost::GetErasePlayerFetch(Text) {
    return Answer("", [] {
        return ResultEnvelope::Plain({{"data", JsonObject{{"group", JsonObject{{"type", "guild"}}}}}});
    });
}

std::string ServerHost::ErasePlayer(Text state) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        OpenStored(state);
        const int64_t qzid = Sim().SharedExternalIDs().QzID;
        const JsonObject profile{{"type", "social_player_profile"}, {"id", qzid}};
        const auto box = [&](Text kind) { return JsonObject{{"box_id", Format("{0}:{1}", kind, qzid)}}; };
        JsonObject actions{{"remove_sample", JsonArray{profile}},
                           {"delete_all_messages", JsonArray{box("mail"), box("zidor_game_results")}}};
        // The club in the stored state may be outdated, so it is replaced by the club that the backend has sent along.
        const auto fetched = Player().Shared.SharedViews->ResolveView<GuildSharedView>(MetaSharedKeys::Guild);
        if (const auto* club = fetched->Payload.TryAs<JsonObject>(); club && !club->IsEmpty())
            Sim().Guild()->InitFromPayload(*club);
        ServerActionHandler requests(Store(), *Player().SharedOperations, _environment->Config);
        RemoveErasedPlayerFromClub(Sim(), actions);
        if (const JsonObject requested = requests.Gather(); requested.Contains("modify_shared_state"))
            // Also removes the player from the document for the club's bingo, because all members share it.
            actions.Set("modify_shared_state", requested["modify_shared_state"]);
        return {.actions = actions};
    });
}

} // namespace Brackwen::Server
