#include "game/loot/Gacha.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoGacha, Category("gacha"), KEY(Name, "name"), KEY(Description, "description"),
        KEY(BackgroundColorHex, "bg_color"), KEY(BackgroundImage, "bg_image"), KEY(FeaturedImage, "featured_image"),
        KEY(VisibilityRequirements, "visibility_requirements").Validated(),
        KEY(PullRequirements, "pull_requirements").Validated(), KEY(Costs, "costs").Validated(),
        KEY(Table, "table").Required("Value for 'table' must be defined.").Validated(), KEY(HasTimer, "has_timer"))

CONTENT(ProtoGachaTable, Category("gacha_tables").Base<LootTable<ILootTableContext>>())

} // namespace Brackwen::Sim::Proto
