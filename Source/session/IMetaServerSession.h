#pragma once
// The session of the player who is signed in, as the rest of the client sees it. MetaSessionProvider.h has the current
// one.
//
//     store->SetPersistencyData(session->Configuration().EncodedGameState, false);
#include "game/clubs/Guild.h"
#include "game/clubs/SocialPlayerProfile.h"
#include "session/IMetaSimSession.h"
#include "session/Scoreboards.h"

namespace Brackwen::Client {

using ClubDescriptor = Guild::GuildDescriptor;

struct AuthenticationData {
    std::string AccessToken; // empty offline
    int64_t QzID = 0;        // the player
};

struct MetaSessionConfiguration {
    std::string SessionId;
    std::string EncodedGameState; // the player's state when the session began
    JsonObject EnvConfigJson;     // for EnvConfig::FromJson
    std::string ServerVersion;    // from the server's header "qz-version"; may be empty
    bool SendLogErrorsToServer = false;
    bool SendLogWarningsToServer = false;
};

enum class GuildSearchType : int32_t { GroupId = 1, GroupName = 2 };

// The player's progress in a rolling offer, whose steps are taken one after the other.
struct RollingOfferUserAttribute {
    std::string EventId;
    int32_t RollingOfferProgress = 0;
    std::vector<std::string> RollingOfferEconEQModifier;
    int64_t StartTime = 0, EndTime = 0;
    int32_t RollingOfferItemCount = 0;
    std::optional<int32_t> SeasonCompleted;
    std::optional<bool> LastSeasonCompleted;

    static RollingOfferUserAttribute FromJson(const JsonValue& json); // missing values keep these defaults
};

class IMetaServerSession : public IMetaSimSession {
public:
    virtual const MetaSessionConfiguration& Configuration() const = 0;
    virtual const AuthenticationData& AuthData() const = 0;
    virtual DateTime GetSessionStartTime() const = 0; // in local time

    // True once per session for each stack trace, because one report of a failure is enough.
    virtual bool ShouldSendException(const std::string& stackTrace) const = 0;
    virtual void SendClientException(std::string message, std::string stackTrace, bool wasShown,
                                     std::function<void(bool wasSent)> onComplete) = 0;
    virtual void SendDebugInfo(Dictionary<std::string, std::string> body) = 0;

    // These return an empty scoreboard if the server has none.
    virtual Task<ScoreboardResponse> RequestScoreboard(ScoreboardRequest request) = 0;
    virtual Task<GroupScoreboardResponse> RequestGroupScoreboard(ScoreboardRequest request) = 0;

    // Returns the players whom the server knows, in its order, and then the bots. Bots have ids below -1, and are
    // different each time.
    virtual Task<std::vector<Ref<SocialPlayerProfile>>> RequestSocialPlayers(std::vector<int64_t> ids) = 0;
    // Returns the club with the id `value`, or clubs with a similar name. If the name is empty, returns some clubs.
    virtual Task<std::vector<ClubDescriptor>> SearchGuilds(GuildSearchType searchType, std::string value) = 0;

    // Returns the message's number in the chat.
    virtual Task<int32_t> SendChatMessage(Dictionary<std::string, std::string> fullMsgData) = 0;
    // The player's progress in a season pass, as the server sends it; empty if it isn't available.
    virtual Task<std::optional<std::string>> GetUserZidorPassData(std::string eventId, std::string tzOffset) = 0;
    // For testers: resets the player's progress in the pass. Returns false if the server refuses.
    virtual Task<bool> RequestCheatResetMileStone(std::string eventId, int64_t playerId) = 0;
    // The player's progress in a rolling offer; empty if it isn't available.
    virtual Task<std::optional<RollingOfferUserAttribute>> GetRollingOfferUserAttribute(std::string eventId) = 0;
};

} // namespace Brackwen::Client
