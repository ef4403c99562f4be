// The server calls for the pages on which administrators and customer support view and edit players.
#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/loyalty/CorvathViews.h"
#include "game/player/Player.h"
#include "game/shared/MetaSharedKeys.h"
#include "runtime/text/Parse.h"
#include "server/Documents.h"
#include "server/ServerHost.h"
#include "server/actions/ServerActionHandler.h"
#include "server/admin/AdminMail.h"
#include "server/admin/PlayerEdits.h"
#include "server/admin/PlayerPage.h"

namespace Brackwen::Server {

std::string ServerHost::GetGeneralAdminDataDefinition() {
    return Answer("", [] { return ResultEnvelope::Plain({{"data", JsonObject{{"Send Mail", MailForm(true)}}}}); });
}

std::string ServerHost::ProcessGeneralAdminDataInteraction(Text submittedPage) {
    return Answer("", [&]() -> ResultEnvelope {
        const JsonArray mails = MailsOf(ParseOrNull(submittedPage), {});
        if (mails.IsEmpty()) return {};
        return {.dependent_action =
                    JsonObject{{"name", "send_bulk_messages"}, {"data", JsonObject{{"messages", mails}}}}};
    });
}

std::string ServerHost::GetPlayerAdminDataFetch(Text) {
    return Answer("", [] {
        const FetchRequests requests{New<CorvathFetchRequest>(MetaSharedKeys::CorvathPlayerLoyalty)};
        return ResultEnvelope::Plain({{"data", FormatFetchRequestJson(requests)}});
    });
}

// Doesn't change the content version in the state, because the player's client uses that version until the next
// session.
std::optional<ContentVersion> ServerHost::OpenInNewestContent(Text state, std::optional<Text> patch) {
    Store().SetPersistencyData(state, false);
    ContentVersion version = ReadContentVersion(Store());
    version.StaticHash = _versions->StaticHash();
    if (patch) version.DynamicHash = *patch;
    if (!_versions->Store->Has(version.StaticHash, version.DynamicHash)) return version;
    Player().Use(version);
    Sim(); // throws if the simulation can't be read
    return {};
}

std::string ServerHost::ShowPlayer(Text state, std::optional<Text> patch) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        JsonObject sections;
        try {
            if (const auto missing = OpenInNewestContent(state, patch)) return ResultEnvelope::InvalidVersion(*missing);
            AddPlayerSections(sections,
                              {Sim(), *Player().Shared.SharedViews, Player().Shared.Time->CoordinatedNow(), !patch});
            sections.Set("Advanced", StateActions());
            return ResultEnvelope::Plain({{"data", sections}});
        } catch (...) {
            sections.Set("Advanced", StateActions());
            JsonObject page{{"data", sections}};
            for (const auto& [key, value] : ResultEnvelope::UnreadableState()) page.Set(key, value);
            return ResultEnvelope::Plain(page);
        }
    });
}
std::string ServerHost::GetPlayerAdminDataDefinition(Text state) { return ShowPlayer(state, {}); }
std::string ServerHost::GetPlayerAdminDataDefinitionVer2(Text state, Text dynamicHash) {
    return ShowPlayer(state, dynamicHash);
}

static std::string StateIn(const std::string& uploadedFile) {
    std::string state;
    try {
        state = Json::GetValue<std::string>(JsonValue::Parse(uploadedFile), "game_state");
    } catch (const FormatException&) {
    }
    if (state.empty())
        throw ArgumentException(R"(The import needs a file such as {"game_state": "<a player's state>"}.)");
    return state;
}

ServerHost::Handover ServerHost::HandoverFrom(Text state) {
    try {
        Player().Use({_versions->StaticHash(), ""}); // the server may no longer have the player's patch
        Store().SetPersistencyData(state, false);
        return HandoverFrom(Sim());
    } catch (const std::exception&) {
        return [](MetaSimulation&) {};
    }
}

// Replaces the player's state if the administrator has imported another one, or has reset it. Otherwise, returns false.
bool ServerHost::ReplaceState(Text state, const JsonValue& actions, int64_t qzid) {
    std::string file;
    const bool isImport = Json::TryGetValue(actions, {"Import Gamestate", "File Upload"}, file);
    const bool isReset = actions["Reset Gamestate"].Is<JsonObject>();
    if (!isImport && !isReset) return false;
    const Handover handOver = HandoverFrom(state);
    const ContentVersion version{_versions->StaticHash(), ""};
    if (isImport) {
        Player().Use(version);
        // Reads the whole state, as the start of a session does.
        Store().SetPersistencyDataAndCleanupRefs(StateIn(file), false);
        Sim().StaticDataHash = version.StaticHash;
        Sim().DynamicDataHash = version.DynamicHash;
        GiveStateTo(qzid, handOver);
    }
    if (!isReset) return true;
    QzLogger::LogNormal("CSR Tools", "Resetting gamestate of user: {0}", qzid);
    Store().EjectPersistencyRecord();
    Player().Use(version);
    Player().Shared.GameSystems->CreateNewGameState(
        {.Seed = _clock.UtcNow().Ticks(), .QzID = qzid, .StaticDataHash = version.StaticHash});
    GiveStateTo(qzid, handOver);
    return true;
}

std::string ServerHost::EditPlayer(Text state, Text submittedJson, Text qzidJson, std::optional<Text> patch) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        const auto qzid = Parse<int64_t>(Json::GetValue<std::string>(JsonValue::Parse(qzidJson), "qzid"));
        const JsonValue submittedPage = ParseOrNull(submittedJson);
        if (ReplaceState(state, submittedPage["Advanced"], qzid)) return {.data = Store().RetrievePersistencyData()};
        try {
            if (const auto missing = OpenInNewestContent(state, patch)) return ResultEnvelope::InvalidVersion(*missing);
        } catch (...) {
            QzLogger::LogWarning("CSR Tools", "Can't load MetaSim for player {0}", qzid);
            throw;
        }
        ServerActionHandler actions(Store(), *Player().SharedOperations, _environment->Config);
        ApplyEdits(submittedPage, Player());
        JsonObject gathered = actions.Gather();
        if (const JsonArray mails = MailsOf(submittedPage, qzid); !mails.IsEmpty()) gathered.Set("send_message", mails);
        return {.data = Store().RetrievePersistencyData(),
                .actions = gathered,
                .dependent_action = actions.DependentAction()};
    });
}
std::string ServerHost::ProcessPlayerAdminDataInteraction(Text state, Text submittedPage, Text qzidJson) {
    return EditPlayer(state, submittedPage, qzidJson, {});
}
std::string ServerHost::ProcessPlayerAdminDataInteractionVer2(Text state, Text submittedPage, Text qzidJson,
                                                              Text dynamicHash) {
    return EditPlayer(state, submittedPage, qzidJson, dynamicHash);
}

} // namespace Brackwen::Server
