#pragma once
// Profiles of invented players, for rooms and scoreboards. A generator always gives the same name the same portrait or
// picture. Each session of the client has its own generator. No simulation depends on these profiles.
//
//     BotProfileGenerator bots(*content, pictureSeed);
//     Ref<SocialPlayerProfile> bot = bots.CreateFakeProfile(-7, random, now);
#include "game/clubs/SocialPlayerProfile.h"
#include "simulation/random/IRandomNumberGenerator.h"

#include <deque>

namespace Brackwen::Sim::Meta {

class BotProfileGenerator {
public:
    // The seed decides the order in which bots get the pictures.
    BotProfileGenerator(Ref<IProtoResolver> content, int64_t pictureSeed);

    Ref<SocialPlayerProfile> CreateFakeProfile(int64_t qzid, IRandomNumberGenerator& random, DateTime now);
    // Gives some bots a picture, as long as there are unused ones, and all others a portrait.
    void AddRandomFakePortrait(SocialPlayerProfile& profile, IRandomNumberGenerator& random);

private:
    struct Look {
        int32_t portraitKey;
        std::string picture; // its address; empty for none
    };
    Look DrawLook(IRandomNumberGenerator& random);

    const Ref<IProtoResolver> _content;
    std::vector<Ref<ProtoPlayerTitleOption>> _preTitles, _postTitles;
    std::deque<int32_t> _pictures;        // not taken yet
    Dictionary<std::string, Look> _looks; // by name
};

} // namespace Brackwen::Sim::Meta
