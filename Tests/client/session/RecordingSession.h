#pragma once
#include "client/session/IMetaServerSession.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "runtime/text/Format.h"

namespace Brackwen::Client::Testing {

// A server that notes what comes, and answers as the test says.
class RecordingSession final : public Object, public IMetaServerSession {
public:
    Task<> UploadSimCommandsAsync(SimCommandBatch batch) override {
        received.push_back(Format("{0}: {1}", batch.SequenceID, batch.Commands.size()));
        return answer ? answer() : CompletedTask();
    }
    Task<ServerFirstResponse> UploadServerFirstSimCommandAsync(SimCommandBatch batch, Sim::FetchRequests) override {
        received.push_back(Format("{0}: first", batch.SequenceID));
        return CompletedTask(ServerFirstResponse());
    }
    Task<FetchedValues> Fetch(Sim::FetchRequests, FetchOption) override { return CompletedTask(documents); }
    void SetAccessToken(std::string) override {}
    const MetaSessionConfiguration& Configuration() const override { return configuration; }
    const AuthenticationData& AuthData() const override { return authData; }
    DateTime GetSessionStartTime() const override { return {}; }
    bool ShouldSendException(const std::string&) const override { return false; }
    void SendClientException(std::string, std::string, bool, std::function<void(bool)>) override {}
    void SendDebugInfo(Dictionary<std::string, std::string>) override {}
    Task<ScoreboardResponse> RequestScoreboard(ScoreboardRequest request) override {
        received.push_back(Format("{0} {1}", request.ScoreboardName, request.Count));
        return CompletedTask(scoreboard);
    }
    Task<GroupScoreboardResponse> RequestGroupScoreboard(ScoreboardRequest) override {
        return CompletedTask(GroupScoreboardResponse());
    }
    Task<std::vector<Ref<SocialPlayerProfile>>> RequestSocialPlayers(std::vector<int64_t> ids) override {
        std::vector<Ref<SocialPlayerProfile>> known;
        std::string asked = "players";
        for (int64_t id : ids) {
            asked += Format(" {0}", id);
            if (id >= 0) known.push_back(New<SocialPlayerProfile>(id));
        }
        received.push_back(asked);
        return CompletedTask(std::move(known));
    }
    Task<std::vector<ClubDescriptor>> SearchGuilds(GuildSearchType, std::string) override {
        return CompletedTask(std::vector<ClubDescriptor>());
    }
    Task<int32_t> SendChatMessage(Dictionary<std::string, std::string>) override { return CompletedTask(0); }
    Task<std::optional<std::string>> GetUserZidorPassData(std::string, std::string) override {
        return CompletedTask(std::optional<std::string>());
    }
    Task<bool> RequestCheatResetMileStone(std::string, int64_t) override { return CompletedTask(true); }
    Task<std::optional<RollingOfferUserAttribute>> GetRollingOfferUserAttribute(std::string eventId) override {
        received.push_back(eventId);
        return CompletedTask(rollingOffer);
    }

    std::vector<std::string> received; // "<number>: <how many commands>", "<scoreboard> <rows>"
    std::function<Task<>()> answer;
    ScoreboardResponse scoreboard;
    std::optional<RollingOfferUserAttribute> rollingOffer;
    MetaSessionConfiguration configuration;
    AuthenticationData authData;
    FetchedValues documents; // that it has
};

} // namespace Brackwen::Client::Testing
