#pragma once
// The models that identify a club to players: its banner, and the place that is its home.
//
//     Own<GuildInsigniaModel> Banner;
//     Banner->InitFrom(club.Insignia);
#include "game/clubs/Guild.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class GuildInsigniaModel final : public NamedModelCollection {
public:
    explicit GuildInsigniaModel(const Sim::Proto::ProtoGuild& rules); // starts as a new club's banner
    static void Describe(DescriptionOf<GuildInsigniaModel>& type);

    void InitFrom(const Guild::Insignia& insignia);
    void InitFrom(const GuildInsigniaModel& other);
    Guild::Insignia ToInsignia() const;

    Own<SpriteModel> Pattern, Emblem;
    Own<ColorModel> Color;

private:
    const Guild::Insignia _newClubs;
};

class GuildLocationModel final : public NamedModelCollection {
public:
    explicit GuildLocationModel(std::string name = {}, std::string icon = {})
        : Name(std::move(name)), Icon(std::move(icon)) {}
    static void Describe(DescriptionOf<GuildLocationModel>& type);

    Own<StringModel> Name, Icon;
};
Ref<ArrayModel> PlacesIn(const Sim::Proto::ProtoGuild& rules); // the places that a club can choose as its home

} // namespace Brackwen::Client
