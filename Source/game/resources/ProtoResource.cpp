#include "game/resources/ProtoResource.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimContext.h"
#include "game/loot/ExcessLoot.h"

namespace Brackwen::Sim::Proto {

void ProtoResource::Describe(DescriptionOf<ProtoResource>& type) {
    using Self = ProtoResource;
    ProtoDescription b(type);
    b.Category(std::string(RESOURCES));
    QZ_KEY(FriendlyName, "friendly_name");
    QZ_KEY(FriendlyDescription, "friendly_description");
    QZ_KEY(ResourceFullMessage, "resource_full_message");
    QZ_KEY(InitialStackCount, "initial_stack_count");
    QZ_KEY(Icon, "icon");
    QZ_KEY(ClaimedSound, "claimed_sound");
    QZ_KEY(StoreFront, "store_front").Resolved();
    QZ_KEY(StoreFrontTab, "store_front_tab").Resolved();
    QZ_KEY(Quality, "quality");
    QZ_KEY(SpriteIndex, "sprite_index");
    QZ_KEY(SoftLimit, "soft_limit").NotNegative();
    QZ_KEY(HardLimit, "hard_limit").NotNegative();
    QZ_KEY(ShouldShowFill, "should_show_fill");
    QZ_KEY(ShouldShowMax, "should_show_max");
    QZ_KEY(ShouldShowCountdown, "should_show_countdown");
    QZ_KEY(IsMaterial, "is_material");
    QZ_KEY(Hide, "hide");
    QZ_KEY(Deprecated, "deprecated");
    QZ_KEY(AlternativeIcon, "alternative_icon");
    QZ_KEY(ExcessLoot, "excess_loot").Validated();
    QZ_EACH(QZ_PROPERTY, CanOpenStore, SoftDefined, HardDefined)
}

// Only plain resources need limits: players may have any number of powerups, containers and prize boxes.
void ProtoResource::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (&GetType() == &TypeOf<ProtoResource>() && !(SoftDefined() && HardDefined()))
        services.RecordError("A resource needs both a 'soft_limit' and a 'hard_limit', such as 1000.");
}

} // namespace Brackwen::Sim::Proto
