#include "game/resources/ProtoResource.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimContext.h"
#include "game/loot/ExcessLoot.h"
#include "game/store/ProtoShopStorefront.h"

namespace Brackwen::Sim::Proto {

void ProtoResource::Describe(DescriptionOf<ProtoResource>& type) {
    ProtoDescription b(type);
    b.Category(std::string(RESOURCES));
    KEY(FriendlyName, "friendly_name");
    KEY(FriendlyDescription, "friendly_description");
    KEY(ResourceFullMessage, "resource_full_message");
    KEY(InitialStackCount, "initial_stack_count");
    KEY(Icon, "icon");
    KEY(ClaimedSound, "claimed_sound");
    KEY(StoreFront, "store_front");
    KEY(StoreFrontTab, "store_front_tab");
    KEY(Quality, "quality");
    KEY(SpriteIndex, "sprite_index");
    KEY(SoftLimit, "soft_limit");
    KEY(HardLimit, "hard_limit");
    KEY(ShouldShowFill, "should_show_fill");
    KEY(ShouldShowMax, "should_show_max");
    KEY(ShouldShowCountdown, "should_show_countdown");
    KEY(IsMaterial, "is_material");
    KEY(Hide, "hide");
    KEY(Deprecated, "deprecated");
    KEY(AlternativeIcon, "alternative_icon");
    KEY(ExcessLoot, "excess_loot").Validated();
}

} // namespace Brackwen::Sim::Proto
