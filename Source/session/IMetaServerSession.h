#pragma once
// The signed-in player's session, as used by the rest of the client. MetaSessionProvider.h provides the current one.
//
//     store->SetPersistencyData(session->Configuration().EncodedGameState, false);
#include "game/clubs/Guild.h"
#include "game/clubs/SocialPlayerProfile.h"
#include "session/IMetaSimSession.h"
#include "session/Scoreboards.h"

namespace Brackwen::Client {

using ClubDescriptor = Guild::GuildDescriptor;

struct AuthenticationData {
    std::string AccessToken; // empty when offline
    int64_t QzID = 0;        // the player's id
};

struct MetaSessionConfiguration {
    std::string SessionId;
    std::string EncodedGameState; // the player's state at the start of the session
    JsonObject EnvConfigJson;     // for EnvConfig::FromJson
    std::string ServerVersion;    // from the server's "qz-version" header; may be empty
    bool SendLogErrorsToServer = false;
    bool SendLogWarningsToServer = false;
};

enum class GuildSearchType : int32_t { GroupId = 1, GroupName = 2 };

// The player's progress in a rolling offer, a series of items that are taken in order.
struct RollingOfferUserAttribute {
    std::string EventId;
    int32_t RollingOfferProgress = 0;
    std::vector<std::string> RollingOfferEconEQModifier;
    int64_t StartTime = 0, EndTime = 0;
    int32_t RollingOfferItemCount = 0;
    std::optional<int32_t> SeasonCompleted;
    std::optional<bool> LastSeasonCompleted;

    static RollingOfferUserAttribute FromJson(const JsonValue& json); // missing members keep their defaults
};

class IMetaServerSession : public IMetaSimSession {
public:
    virtual const MetaSessionConfiguration& Configuration() const = 0;
    virtual const AuthenticationData& AuthData() const = 0;
    virtual DateTime GetSessionStartTime() const = 0; // in local time

    // Returns true only once per session for each stack trace, so that a failure isn't reported repeatedly.
    virtual bool ShouldSendException(const std::string& stackTrace) const = 0;
    virtual void SendClientException(std::string message, std::string stackTrace, bool wasShown,
                                     std::function<void(bool wasSent)> onComplete) = 0;
    virtual void SendDebugInfo(Dictionary<std::string, std::string> body) = 0;

    // Both requests return an empty scoreboard if the server doesn't have the requested one.
    virtual Task<ScoreboardResponse> RequestScoreboard(ScoreboardRequest request) = 0;
    virtual Task<GroupScoreboardResponse> RequestGroupScoreboard(ScoreboardRequest request) = 0;

    // Returns the players that the server knows, in the server's order, followed by a bot for each id below -1. The
    // bots are different each time.
    virtual Task<std::vector<Ref<SocialPlayerProfile>>> RequestSocialPlayers(std::vector<int64_t> ids) = 0;
    // Returns the club whose id is `value`, or clubs with a similar name. An empty name returns a selection of clubs.
    virtual Task<std::vector<ClubDescriptor>> SearchGuilds(GuildSearchType searchType, std::string value) = 0;

    // Returns the message's index in the chat.
    virtual Task<int32_t> SendChatMessage(Dictionary<std::string, std::string> fullMsgData) = 0;
    // Returns the server's data about the player's progress in a season pass, or nullopt if it isn't available.
    virtual Task<std::optional<std::string>> GetUserZidorPassData(std::string eventId, std::string tzOffset) = 0;
    // Resets the player's progress in a season pass, for testing. Returns false if the server refuses.
    virtual Task<bool> RequestCheatResetMileStone(std::string eventId, int64_t playerId) = 0;
    // Returns the player's progress in a rolling offer, or nullopt if it isn't available.
    virtual Task<std::optional<RollingOfferUserAttribute>> GetRollingOfferUserAttribute(std::string eventId) = 0;
};

} // namespace Brackwen::Client
