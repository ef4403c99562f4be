#include "session/SocialPlayerManager.h"

#include "core/hashing/FNVHasher.h"
#include "core/logging/QzLogger.h"
#include "core/random/LCGRandom.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/clubs/BotProfiles.h"
#include "game/player/Player.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Client {

bool SocialPlayerManager::IsFresh(const CachedProfile& known) const {
    const auto settings = _content->GetOrDefaultByID<ProtoSocialPlayer>(HardCodedProtoIDs::SocialPlayer);
    const bool isSet = settings && settings->CacheExpireyTime != TimeSpan::Zero;
    return _clock->Elapsed() - known.since <= (isSet ? settings->CacheExpireyTime : TimeSpan::FromMinutes(5));
}

SocialPlayerManager::Profile SocialPlayerManager::OwnProfile(int64_t playerId) const {
    const Ref<MetaSimulation> player = _player ? _player->Sim() : nullptr;
    if (!player || player->Player()->QzID() != playerId) return nullptr;
    const auto badges = player->PortraitItems()->GetByCategory(Sim::Meta::ePortraitOptionType::Badge);
    Profile own = SocialPlayerProfile::FromPlayer(*player->Player(), player->Stats()->Stats(), badges);
    if (const Sim::Meta::Guild& club = *player->Guild(); club.IsValid()) {
        own->GroupId = club.Descriptor.GroupId;
        own->GroupName = club.Descriptor.Name;
    }
    return own;
}

Task<std::vector<SocialPlayerManager::Profile>> SocialPlayerManager::Request(std::vector<int64_t> playerIds) {
    std::vector<Profile> profiles = co_await _sessions->Session()->RequestSocialPlayers(std::move(playerIds));
    for (const Profile& profile : profiles) _cache[profile->Qzid()] = {profile, _clock->Elapsed()};
    co_return profiles;
}

Task<SocialPlayerManager::Profile> SocialPlayerManager::GetSocialPlayerProfile(int64_t playerId, bool immediate) {
    if (Profile own = OwnProfile(playerId)) co_return own;
    const CachedProfile* const known = _cache.Find(playerId);
    if (known && (immediate || IsFresh(*known))) co_return known->profile;
    const std::vector<Profile> found = co_await Request({playerId});
    co_return found.empty() ? nullptr : found.front();
}

Task<std::vector<SocialPlayerManager::Profile>>
SocialPlayerManager::GetSocialPlayerProfiles(std::vector<int64_t> playerIds, bool ignoreCache) {
    std::vector<Profile> profiles;
    std::vector<int64_t> unknown;
    for (int64_t id : playerIds) {
        const CachedProfile* const known = ignoreCache ? nullptr : _cache.Find(id);
        if (Profile own = OwnProfile(id))
            profiles.push_back(std::move(own));
        else if (known && IsFresh(*known))
            profiles.push_back(known->profile);
        else
            unknown.push_back(id);
    }
    if (unknown.empty()) co_return profiles;
    for (Profile& profile : co_await Request(std::move(unknown))) profiles.push_back(std::move(profile));
    co_return profiles;
}

Task<SocialPlayerManager::Profile> SocialPlayerManager::FindProfile(int64_t playerId, bool immediate) {
    const Task<Profile> request = GetSocialPlayerProfile(playerId, immediate);
    co_await request.End();
    if (!request.HasFailed()) co_return request.Result();
    const std::vector<Profile> known = GetCachedProfiles({playerId}, request.Failure());
    co_return known.empty() ? nullptr : known.front();
}

Task<std::vector<SocialPlayerManager::Profile>> SocialPlayerManager::FindProfiles(std::vector<int64_t> playerIds,
                                                                                  bool ignoreCache) {
    const Task<std::vector<Profile>> request = GetSocialPlayerProfiles(playerIds, ignoreCache);
    co_await request.End();
    co_return request.HasFailed() ? GetCachedProfiles(playerIds, request.Failure()) : request.Result();
}

Task<SocialPlayerManager::Profile> SocialPlayerManager::FindRival(int64_t playerId, std::string name) {
    const bool isBot = playerId < -1 && !name.empty();
    if (!isBot) co_return co_await FindProfile(playerId);
    const int64_t seed = Core::Hashing::HashingExt::FNVHash(name);
    LCGRandomAdapter random(New<LCGRandom>(seed));
    const Profile profile =
        Sim::Meta::BotProfileGenerator(_content, seed).CreateFakeProfile(playerId, random, _clock->UtcNow());
    profile->Name = name;
    _cache[playerId] = {profile, _clock->Elapsed()};
    co_return profile;
}

std::vector<SocialPlayerManager::Profile>
SocialPlayerManager::GetCachedProfiles(const std::vector<int64_t>& playerIds, const std::exception_ptr& failure) const {
    QzLogger::LogWarning("SocialPlayerManager", "The server doesn't say who the players are: {0}", MessageOf(failure));
    std::vector<Profile> profiles;
    for (const int64_t id : playerIds)
        if (Profile own = OwnProfile(id))
            profiles.push_back(std::move(own));
        else if (const CachedProfile* const known = _cache.Find(id))
            profiles.push_back(known->profile);
    return profiles;
}

} // namespace Brackwen::Client
