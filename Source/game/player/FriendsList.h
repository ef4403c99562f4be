#pragma once
// The player's friends on the social network that the player signed in with. The list only exists in the client's
// memory: it is neither sent nor stored, and nothing in the game depends on it.
//
//     const auto received = New<FriendsListReceivedCmd>();
//     received->FriendsList = friends;                               // {"name": "Ann", "id": 5, "picture": {…}}, …
#include "game/MetaSimObject.h"
#include "game/commands/SimCommand.h"

namespace Brackwen::Sim::Meta {

class FriendsList final : public MetaSimObject {
public:
    struct Friend {
        std::string Name;
        int64_t Id = 0;
        std::string PictureURL;
        static void Describe(DescriptionOf<Friend>& type);
    };

    static void Describe(DescriptionOf<FriendsList>& type);
    void SetFriends(const JsonArray& friends); // appends to the list instead of replacing it

    std::vector<Friend> Friends;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class FriendsListReceivedCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<FriendsListReceivedCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    JsonArray FriendsList;
};

} // namespace Brackwen::Sim::Meta::Commands
