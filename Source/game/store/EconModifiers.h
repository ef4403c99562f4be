#pragma once
// Economy modifiers: content that multiplies the rewards of players who meet a requirement, such as a minimum level.
// EconEQMetaData.h selects the modifiers that apply to a player.
//
//     "econ_modifiers": {"late": {"requirement": {"exp": "Sim.Player.Level >= 10"},
//                                 "resource_multiplier": {"resources.stamina": {"hourly_bonus": "1.5"}},
//                                 "popup_config": {"infor_source_name": ["ClubAndDaily"], "infor_popup": "pop_ups.late"}}}
#include "core/numbers/FixedPointNumber.h"
#include "game/MetaSimContext.h"
#include "game/ProtoRequirement.h"

namespace Brackwen::Sim::Meta {

class IResourceMultiplierTable {
public:
    virtual ~IResourceMultiplierTable() = default;
    // Returns the multiplier for a resource that the player receives from `source`, such as "daily_bonus".
    // `resourcePath` is the path of the resource's content.
    virtual FixedPointNumber GetMultiplier(const std::string& resourcePath, const std::string& source) const = 0;
};

} // namespace Brackwen::Sim::Meta

// The sources of rewards that economy modifiers can refer to.
namespace Brackwen::Sim::EconSource {
inline constexpr const char* OFFERS = "offers";
inline constexpr const char* STORE_BONUS = "store_bonus";
inline constexpr const char* DAILY_BONUS = "daily_bonus";
inline constexpr const char* HOURLY_BONUS = "hourly_bonus";
} // namespace Brackwen::Sim::EconSource

namespace Brackwen::Sim::Proto {

class ProtoPopup;

enum class EconEQPopupState : int32_t { HasPurchase = 1, ClubAndDaily = 2, HasZidor = 4 };
void Describe(DescriptionOf<EconEQPopupState>& type);

// The popup that tells players which of their rewards have changed.
class EconEQInfoPopup final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<EconEQInfoPopup>& type);

    Array<EconEQPopupState> InforSourceNames; // the sources that the popup mentions
    ProtoRef<ProtoPopup> ActivePopup;
};

class SlotChipModifier final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<SlotChipModifier>& type);

    Array<int32_t> PayoutMultipliers;
};

class ResourceMultiplierTable final : public ProtoComponent {
public:
    class ResourceMultiplierTableContext final : public Object {
    public:
        static void Describe(DescriptionOf<ResourceMultiplierTableContext>& type);
    };
    using Multiplier = Ref<Express::CompiledExpression<ResourceMultiplierTableContext, FixedPointNumber>>;

    static void Describe(DescriptionOf<ResourceMultiplierTable>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    Dictionary<std::string, Multiplier> modifierTable; // keyed by source
};

class ProtoEconModifiers final : public ProtoObject, public IResourceMultiplierTable {
public:
    static void Describe(DescriptionOf<ProtoEconModifiers>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    FixedPointNumber GetMultiplier(const std::string& resourcePath, const std::string& source) const override;

    Ref<ProtoRequirement<MetaSimContext>> EconRequirement;
    Dictionary<std::string, Ref<ResourceMultiplierTable>> ResourceMultiplierTables; // keyed by the path of the resource
    Ref<Proto::SlotChipModifier> SlotChipModifier;                                  // may be null, like EconEqInfoPopup
    Ref<EconEQInfoPopup> EconEqInfoPopup;
};

} // namespace Brackwen::Sim::Proto
