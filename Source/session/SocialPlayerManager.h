#pragma once
// The profiles of other players. What the server sends is kept for some minutes.
//
//     const auto players = services->Resolve<SocialPlayerManager>();
//     if (const auto profile = co_await players->GetSocialPlayerProfile(id)) Show(profile->Name);
//     for (const auto& profile : co_await players->GetSocialPlayerProfiles(memberIds)) …
//     const auto face = co_await players->FindProfile(id);           // for a face beside a name: doesn't throw
#include "content/IProtoResolver.h"
#include "runtime/time/Clock.h"
#include "session/MetaSessionProvider.h"

namespace Brackwen::Client {

class SocialPlayerManager final : public Object {
public:
    using Profile = Ref<SocialPlayerProfile>;

    SocialPlayerManager(Ref<IClock> clock, Ref<IProtoResolver> content, Ref<MetaSessionProvider> sessions)
        : _clock(std::move(clock)), _content(std::move(content)), _sessions(std::move(sessions)) {}

    // Null if the server doesn't know the player. With `immediate`, a known profile is returned however old it is.
    Task<Profile> GetSocialPlayerProfile(int64_t playerId, bool immediate = false);
    // Known profiles come first, then the others in the server's order. Players whom it doesn't know are missing.
    Task<std::vector<Profile>> GetSocialPlayerProfiles(std::vector<int64_t> playerIds, bool ignoreCache = false);

    // The same without exceptions: if the server doesn't answer, these return the known profiles, however old, or none.
    Task<Profile> FindProfile(int64_t playerId, bool immediate = false);
    Task<std::vector<Profile>> FindProfiles(std::vector<int64_t> playerIds, bool ignoreCache = false);
    // Returns the profile of another player in a round. A bot's is created from `name`, so the bot looks the same on
    // all phones.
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
