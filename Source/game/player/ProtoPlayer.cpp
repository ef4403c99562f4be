#include "game/player/ProtoPlayer.h"

#include "game/MetaSimContext.h"
#include "game/ProtoRequirement.h"

namespace Brackwen::Sim::Proto {

void ProtoPlayer::Describe(DescriptionOf<ProtoPlayer>& type) {
    using Self = ProtoPlayer;
    ProtoDescription b(type);
    b.Instance("player");
    QZ_KEY(DefaultName, "default_name").Translated();
    QZ_KEY(MinNameLength, "min_name_length").UpTo("max_name_length");
    QZ_KEY(MaxNameLength, "max_name_length");
    QZ_KEY(LevelProgressionVersion, "level_progression_version");
    QZ_KEY(LevelProgression, "level_progression");
    QZ_KEY(Rewards, "rewards").Validated();
    QZ_EACH(QZ_PROPERTY, MaxLevel, MaxXP)
    QZ_EACH(QZ_METHOD, GetLevelFromXP)
}

void ProtoPlayer::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (MinNameLength < 1 || MaxNameLength < 1)
        services.RecordError("min_name_length and max_name_length must both be set to a value greater than 0");
    if (LevelProgression.empty()) services.RecordError("No valid 'level_progression' defined for player");
    if (!std::ranges::is_sorted(LevelProgression))
        services.RecordError("Each value of 'level_progression' must be >= the one before.");
    if (Rewards.empty())
        services.RecordError("No valid 'rewards' defined for player");
    else if (Rewards.size() < LevelProgression.size())
        services.ErrorHandler().RecordWarning("More 'level_progression' values defined then 'rewards', extra levels "
                                              "will be awarded with last defined reward entry");
}

const Ref<LootTable<ILootTableContext>>& ProtoPlayer::GetLoot(int32_t level) const {
    return Rewards.at(std::min(static_cast<size_t>(level), Rewards.size() - 1));
}

int32_t ProtoPlayer::GetLevelFromXP(int32_t xp) const {
    const auto above = std::ranges::find_if(LevelProgression, [&](int32_t needed) { return xp < needed; });
    return static_cast<int32_t>(above - LevelProgression.begin());
}

int32_t ProtoPlayer::GetXPFor(int32_t level, FixedPointNumber progress) const {
    const auto index = static_cast<size_t>(std::clamp(level, 1, std::max(MaxLevel(), 1)) - 1);
    const int32_t start = LevelProgression.at(index);
    if (index + 1 == LevelProgression.size() || progress <= FixedPointNumber::Zero) return start;
    const int32_t next = LevelProgression[index + 1];
    const int32_t gained = FixedPointNumber::CeilToInt(std::min(progress, FixedPointNumber::One) * (next - start));
    return std::min(start + gained, next - 1);
}

FixedPointNumber ProtoPlayer::GetProgress(int32_t level, int32_t xp) const {
    if (level <= 0 || level >= MaxLevel()) return {};
    const auto index = static_cast<size_t>(level - 1);
    const int32_t start = LevelProgression[index];
    if (xp <= start) return {};
    return FixedPointNumber(xp - start) / FixedPointNumber(LevelProgression[index + 1] - start);
}

void ProtoPlayerTitleOption::Describe(DescriptionOf<ProtoPlayerTitleOption>& type) {
    ProtoDescription b(type);
    b.Category("player_title_options");
    QZ_KEY(Title, "title");
    QZ_KEY(FriendlyDescription, "friendly_description");
    QZ_KEY(TitleType, "type");
    QZ_KEY(UnlockRequirement, "unlock_requirement");
    QZ_KEY(DeepLinkURI, "deepLinkURI");
}

void Describe(DescriptionOf<ProtoPlayerTitleOption::ePlayerTitleOptionType>& type) {
    type.Inside<ProtoPlayerTitleOption>();
    using enum ProtoPlayerTitleOption::ePlayerTitleOptionType;
    type.Enumerator("Pre", Pre).Enumerator("Post", Post);
}

} // namespace Brackwen::Sim::Proto
