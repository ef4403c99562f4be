#pragma once
// A countable item that players can own, such as chips, diamonds or tickets. The classes of powerups and prize boxes
// derive from ProtoResource.
//
//     "resources": {"gold": {"friendly_name": "Diamonds", "icon": "diamond", "initial_stack_count": 20,
//                            "soft_limit": 100, "hard_limit": "Sim.Player.Level * 1000"}}
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "core/localization/LocalizedString.h"
#include "expressions/CompiledExpression.h"
#include "game/store/ProtoShopStorefront.h"

namespace Brackwen::Sim::Meta {
class MetaSimContext;
}

namespace Brackwen::Sim {

inline constexpr std::string_view RESOURCE_NAME_STAMINA = "stamina"; // the content's name for chips
inline constexpr std::string_view RESOURCES = "resources";
inline constexpr std::string_view RESOURCES_PATH_PREFIX = "resources.";

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Proto {

class ProtoExcessLootTable;

class ProtoResource : public ProtoObject {
public:
    using Limit = Ref<Express::CompiledExpression<MetaSimContext, int32_t>>;

    static void Describe(DescriptionOf<ProtoResource>& type);
    void Validate(IValidationServices& services) override;

    bool SoftDefined() const { return static_cast<bool>(SoftLimit); }
    bool HardDefined() const { return static_cast<bool>(HardLimit); }
    bool CanOpenStore() const { return StoreFront.HasValue(); }
    virtual int32_t GetQuality() const { return Quality; } // higher for rarer resources

    Ref<LocalizedString> FriendlyName, FriendlyDescription, ResourceFullMessage;
    int32_t InitialStackCount = 0;
    std::string Icon, ClaimedSound;
    ProtoRef<ProtoShopStorefront> StoreFront;    // the store that sells the resource; may be null
    ProtoShopStorefront::Category StoreFrontTab; // the tab to open in StoreFront; defaults to its starting tab
    int32_t Quality = 0;
    int32_t SpriteIndex = 0;
    Limit SoftLimit; // refills and some rewards stop at this amount
    Limit HardLimit; // the maximum amount that a player can have
    bool ShouldShowFill = false, ShouldShowMax = false, ShouldShowCountdown = false;
    bool IsMaterial = false, Hide = false, Deprecated = false;
    Dictionary<std::string, std::string> AlternativeIcon; // by use, such as "bonus_round_diamond"
    Ref<ProtoExcessLootTable> ExcessLoot;                 // granted instead of rewards above the soft limit
};

} // namespace Brackwen::Sim::Proto
