#pragma once
// Who other players are. What the server has told of one is kept for some minutes.
//
//     const auto players = services->Resolve<SocialPlayerManager>();
//     if (const auto profile = co_await players->GetSocialPlayerProfile(id)) Show(profile->Name);
//     for (const auto& profile : co_await players->GetSocialPlayerProfiles(memberIds)) …
//     const auto face = co_await players->FindProfile(id);           // beside a name: no reason to tell of a bad line
#include "content/IProtoResolver.h"
#include "runtime/time/Clock.h"
#include "session/MetaSessionProvider.h"

namespace Brackwen::Client {

class SocialPlayerManager final : public Object {
public:
    using Profile = Ref<SocialPlayerProfile>;

    SocialPlayerManager(Ref<IClock> clock, Ref<IProtoResolver> content, Ref<MetaSessionProvider> sessions)
        : _clock(std::move(clock)), _content(std::move(content)), _sessions(std::move(sessions)) {}

    // Empty if nobody knows him. With `immediate`, what is known will do, however old it is.
    Task<Profile> GetSocialPlayerProfile(int64_t playerId, bool immediate = false);
    // Those who are known already go first, and then the others in the server's order. Whom it doesn't know is missing.
    Task<std::vector<Profile>> GetSocialPlayerProfiles(std::vector<int64_t> playerIds, bool ignoreCache = false);

    // The same for a face beside a name: if the server doesn't answer, what was known will do, or nobody is known.
    Task<Profile> FindProfile(int64_t playerId, bool immediate = false);
    Task<std::vector<Profile>> FindProfiles(std::vector<int64_t> playerIds, bool ignoreCache = false);
    // Somebody in a round, by the name that he has there. All phones show the same face of a bot.
    Task<Profile> FindRival(int64_t playerId, std::string name);

private:
    struct Known {
        Profile profile;
        TimeSpan since;
    };
    bool IsFresh(const Known& known) const;
    Task<std::vector<Profile>> Request(std::vector<int64_t> playerIds);
    std::vector<Profile> Remember(const std::vector<int64_t>& playerIds, const std::exception_ptr& failure) const;

    const Ref<IClock> _clock;
    const Ref<IProtoResolver> _content;
    const Ref<MetaSessionProvider> _sessions;
    Dictionary<int64_t, Known> _known;
};

} // namespace Brackwen::Client
