#include "features/clubs/GuildBanner.h"

#include "runtime/text/Format.h"
#include "screens/assets/AssetManager.h"
#include "screens/ui/ColorUtils.h"

#include <cstdio>

namespace Brackwen::Client {

QZ_SCREEN_DATA(GuildInsigniaModel, NamedModelCollection, Pattern, Emblem, Color)
QZ_SCREEN_DATA(GuildLocationModel, NamedModelCollection, Name, Icon)

Ref<ArrayModel> CreateLocations(const Sim::Proto::ProtoGuild& rules) {
    const auto places = New<ArrayModel>();
    for (const std::string& place : rules.NationalityOptions) places->Add(New<GuildLocationModel>(place));
    return places;
}

// Parses colours of clubs, such as "RGBA(0.204, 0.471, 0.965, 1.000)", and of the content, such as "#3478f6".
static Engine::Color ParseColor(const std::string& text) {
    Engine::Color color;
    if (std::sscanf(text.c_str(), "RGBA(%f, %f, %f, %f)", &color.r, &color.g, &color.b, &color.a) == 4) return color;
    return UI::ColorUtils::GetColorFromHex(text);
}

GuildInsigniaModel::GuildInsigniaModel(const Sim::Proto::ProtoGuild& rules)
    : _defaultInsignia{rules.DefaultInsigniaPattern, rules.DefaultInsigniaEmblem, rules.DefaultInsigniaColor} {
    InitFrom(_defaultInsignia);
}

// Parts that the club hasn't set, and images from the web, are replaced with the defaults for new clubs.
void GuildInsigniaModel::InitFrom(const Guild::Insignia& insignia) {
    const auto isSet = [](const std::string& part) { return !part.empty() && part != "default"; };
    const auto isOurs = [&](const std::string& name) { return isSet(name) && !AssetManager::IsWebAddress(name); };
    Color->Set(ParseColor(isSet(insignia.Color) ? insignia.Color : _defaultInsignia.Color));
    Emblem->Set(isOurs(insignia.Emblem) ? insignia.Emblem : _defaultInsignia.Emblem);
    Pattern->Set(isOurs(insignia.Pattern) ? insignia.Pattern : _defaultInsignia.Pattern);
}

void GuildInsigniaModel::InitFrom(const GuildInsigniaModel& other) {
    Color->Set(other.Color->Value());
    Emblem->Set(other.Emblem->ResourceIDModel->Value());
    Pattern->Set(other.Pattern->ResourceIDModel->Value());
}

Guild::Insignia GuildInsigniaModel::ToInsignia() const {
    const Engine::Color& color = Color->Value();
    return {Pattern->ResourceIDModel->Value(), Emblem->ResourceIDModel->Value(),
            Format("RGBA({0:F3}, {1:F3}, {2:F3}, {3:F3})", color.r, color.g, color.b, color.a)};
}

} // namespace Brackwen::Client
