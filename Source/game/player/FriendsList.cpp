#include "game/player/FriendsList.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Meta {

void FriendsList::Friend::Describe(DescriptionOf<Friend>& type) {
    using Self = Friend;
    type.Inside<FriendsList>();
    QZ_EACH(QZ_RECORD_FIELD, Name, Id, PictureURL)
}
void FriendsList::Describe(DescriptionOf<FriendsList>& type) {
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("Friends", &FriendsList::Friends);
}

void FriendsList::SetFriends(const JsonArray& friends) {
    const auto textOf = [](const JsonValue& value) { return value.Is<std::string>() ? value.As<std::string>() : ""; };
    for (const JsonValue& each : friends) {
        const int64_t* id = each["id"].TryAs<int64_t>();
        Friends.push_back({textOf(each["name"]), id ? *id : 0, textOf(each["picture"]["data"]["url"])});
    }
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(FriendsListReceivedCmd, "meta_sim_commands.friends_list_received")
void FriendsListReceivedCmd::Apply(MetaSimulation& sim) const { sim.FriendsList()->SetFriends(FriendsList); }

} // namespace Brackwen::Sim::Meta::Commands
