#pragma once
// Generates the profiles of bots for rooms and scoreboards. A generator always assigns the same portrait or picture to
// the same name. Each session of the client has its own generator. Simulations don't depend on these profiles.
//
//     BotProfileGenerator bots(*content, pictureSeed);
//     Ref<SocialPlayerProfile> bot = bots.CreateFakeProfile(-7, random, now);
#include "game/clubs/SocialPlayerProfile.h"
#include "simulation/random/IRandomNumberGenerator.h"

#include <deque>

namespace Brackwen::Sim::Meta {

class BotProfileGenerator {
public:
    // `pictureSeed` determines the order in which pictures are assigned to bots.
    BotProfileGenerator(Ref<IProtoResolver> content, int64_t pictureSeed);

    Ref<SocialPlayerProfile> CreateFakeProfile(int64_t qzid, IRandomNumberGenerator& random, DateTime now);
    // Assigns pictures to some bots while there are unused ones, and portraits to all others.
    void AddRandomFakePortrait(SocialPlayerProfile& profile, IRandomNumberGenerator& random);

private:
    struct Look {
        int32_t portraitKey;
        std::string picture; // the picture's URL; empty if the bot has a portrait
    };
    Look DrawLook(IRandomNumberGenerator& random);

    const Ref<IProtoResolver> _content;
    std::vector<Ref<ProtoPlayerTitleOption>> _preTitles, _postTitles;
    std::deque<int32_t> _pictures;        // indexes of unused pictures
    Dictionary<std::string, Look> _looks; // by the bot's name
};

} // namespace Brackwen::Sim::Meta
