#pragma once
// Profiles of players who aren't there, for rooms and scoreboards. A bot's name has the same portrait or picture for as
// long as the generator lives; each session of the client has one. No simulation depends on them.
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
    // A picture, for some, as long as there are any left; a portrait for the others.
    void AddRandomFakePortrait(SocialPlayerProfile& profile, IRandomNumberGenerator& random);

private:
    struct Look {
        int32_t portraitKey;
        std::string picture; // its address; empty for none
    };
    Look DrawLook(IRandomNumberGenerator& random);

    const Ref<IProtoResolver> _content;
    std::vector<Ref<ProtoPlayerTitleOption>> _preTitles, _postTitles;
    std::deque<int32_t> _pictures;        // that nobody has yet
    Dictionary<std::string, Look> _looks; // by name
};

} // namespace Brackwen::Sim::Meta
