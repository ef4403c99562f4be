#pragma once
// Models for a club's banner and home location.
//
//     Own<GuildInsigniaModel> Banner;
//     Banner->InitFrom(club.Insignia);
#include "game/clubs/Guild.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class GuildInsigniaModel final : public NamedModelCollection {
public:
    explicit GuildInsigniaModel(const Sim::Proto::ProtoGuild& rules); // starts with the default banner of new clubs
    static void Describe(DescriptionOf<GuildInsigniaModel>& type);

    void InitFrom(const Guild::Insignia& insignia);
    void InitFrom(const GuildInsigniaModel& other);
    Guild::Insignia ToInsignia() const;

    Own<SpriteModel> Pattern, Emblem;
    Own<ColorModel> Color;

private:
    const Guild::Insignia _defaultInsignia;
};

class GuildLocationModel final : public NamedModelCollection {
public:
    explicit GuildLocationModel(std::string name = {}, std::string icon = {})
        : Name(std::move(name)), Icon(std::move(icon)) {}
    static void Describe(DescriptionOf<GuildLocationModel>& type);

    Own<StringModel> Name, Icon;
};
Ref<ArrayModel> CreateLocations(const Sim::Proto::ProtoGuild& rules); // the locations from which a club can choose

} // namespace Brackwen::Client
