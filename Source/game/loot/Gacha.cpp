#include "game/loot/Gacha.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoGacha, Category("gacha"), QZ_KEY(Name, "name"), QZ_KEY(Description, "description"),
           QZ_KEY(BackgroundColorHex, "bg_color"), QZ_KEY(BackgroundImage, "bg_image"),
           QZ_KEY(FeaturedImage, "featured_image"),
           QZ_KEY(VisibilityRequirements, "visibility_requirements").Validated(),
           QZ_KEY(PullRequirements, "pull_requirements").Validated(), QZ_KEY(Costs, "costs").Validated(),
           QZ_KEY(Table, "table").Required("Value for 'table' must be defined.").Validated(),
           QZ_KEY(HasTimer, "has_timer"))

QZ_CONTENT(ProtoGachaTable, Category("gacha_tables").Base<LootTable<IRandomContext>>())

} // namespace Brackwen::Sim::Proto
