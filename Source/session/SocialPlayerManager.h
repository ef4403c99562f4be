#pragma once
// Provides the profiles of players. Profiles from the server are cached for a few minutes. The player's own profile
// comes from the local simulation, because the server receives changes with a delay.
//
//     const auto players = services->Resolve<SocialPlayerManager>();
//     if (const auto profile = co_await players->GetSocialPlayerProfile(id)) Show(profile->Name);
//     for (const auto& profile : co_await players->GetSocialPlayerProfiles(memberIds)) …
//     const auto face = co_await players->FindProfile(id);           // for a portrait next to a name: doesn't throw
#include "content/IProtoResolver.h"
#include "runtime/time/Clock.h"
#include "session/MetaSessionProvider.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class SocialPlayerManager final : public Object {
public:
    using Profile = Ref<SocialPlayerProfile>;

    // Without `player`, the player's own profile is requested from the server, too.
    SocialPlayerManager(Ref<IClock> clock, Ref<IProtoResolver> content, Ref<MetaSessionProvider> sessions,
                        Ref<ISimulationProvider<MetaSimulation>> player = nullptr)
        : _clock(std::move(clock)), _content(std::move(content)), _sessions(std::move(sessions)),
          _player(std::move(player)) {}

    // Returns null if the server doesn't know the player. `immediate` allows a cached profile of any age.
    Task<Profile> GetSocialPlayerProfile(int64_t playerId, bool immediate = false);
    // Returns cached profiles first, then the others in the server's order. Omits players that the server doesn't know.
    Task<std::vector<Profile>> GetSocialPlayerProfiles(std::vector<int64_t> playerIds, bool ignoreCache = false);

    // Like the functions above, but a failed request returns cached profiles of any age instead of throwing.
    Task<Profile> FindProfile(int64_t playerId, bool immediate = false);
    Task<std::vector<Profile>> FindProfiles(std::vector<int64_t> playerIds, bool ignoreCache = false);
    // Returns the profile of another player in a round. A bot's profile is generated from `name`, so that the bot looks
    // the same on every device.
    Task<Profile> FindRival(int64_t playerId, std::string name);

private:
    struct CachedProfile {
        Profile profile;
        TimeSpan since;
    };
    bool IsFresh(const CachedProfile& known) const;
    Profile OwnProfile(int64_t playerId) const; // null if `playerId` isn't the player
    Task<std::vector<Profile>> Request(std::vector<int64_t> playerIds);
    std::vector<Profile> GetCachedProfiles(const std::vector<int64_t>& playerIds,
                                           const std::exception_ptr& failure) const;

    const Ref<IClock> _clock;
    const Ref<IProtoResolver> _content;
    const Ref<MetaSessionProvider> _sessions;
    const Ref<ISimulationProvider<MetaSimulation>> _player; // may be null
    Dictionary<int64_t, CachedProfile> _cache;
};

} // namespace Brackwen::Client
