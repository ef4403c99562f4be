#include "game/zidor/content/PowerupRolls.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventurePoint.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

PowerupRollContext::PowerupRollContext(Ref<Adventures::AdventurePoint> point, Ref<Meta::ZidorRoom> room)
    : _point(std::move(point)), _room(std::move(room)) {}
PowerupRollContext::~PowerupRollContext() = default;

Ref<MetaSimulation> PowerupRollContext::Sim() const { return _point->MetaSim(); }
Ref<IRandomNumberGenerator> PowerupRollContext::Random() const { return Sim()->Random(); }
Ref<Adventures::AdventurePoint> PowerupRollContext::AdventurePoint() const { return _point; }
Ref<Meta::ZidorRoom> PowerupRollContext::ZidorRoom() const { return _room; }
void PowerupRollContext::Describe(DescriptionOf<PowerupRollContext>& type) {
    type.Implements<IRandomContext>().Implements<ISimContext<MetaSimulation>>();
    type.Property("AdventurePoint", &PowerupRollContext::AdventurePoint);
    type.Property("ZidorRoom", &PowerupRollContext::ZidorRoom);
}

QZ_CONTENT_PART(BundleRollTables, QZ_KEY(RollTables, "roll").Validated())
void BundleRollTables::Validate(IValidationServices& services) {
    ProtoComponent::Validate(services);
    for (const auto& table : RollTables)
        if (table && table->Entries.empty() && !table->RefTableExp) // players would pay without getting a powerup
            services.RecordError("Each table in 'roll' must have an entry.");
}

void RollSettings::Describe(DescriptionOf<RollSettings>& type) {
    ProtoDescription b(type);
    QZ_KEY(MinPowerups, "min_powerups").UpTo("max_powerups");
    QZ_KEY(MaxPowerups, "max_powerups");
    QZ_KEY(MaxRollScore, "max_roll_score");
    QZ_KEY(StandardRollCost, "standard_roll_cost").Validated();
    QZ_KEY(PremiumRollCost, "premium_roll_cost").Validated();
    QZ_KEY(OneCardStandardRollCost, "one_card_standard_roll_cost").Validated();
    QZ_KEY(TwoCardStandardRollCost, "two_card_standard_roll_cost").Validated();
    QZ_KEY(FourCardStandardRollCost, "four_card_standard_roll_cost").Validated();
    QZ_KEY(OneCardPremiumRollCost, "one_card_premium_roll_cost").Validated();
    QZ_KEY(TwoCardPremiumRollCost, "two_card_premium_roll_cost").Validated();
    QZ_KEY(FourCardPremiumRollCost, "four_card_premium_roll_cost").Validated();
    QZ_KEY(StandardRollsAvailable, "standard_roll_tables").Validated();
    QZ_KEY(PremiumRollsAvailable, "premium_roll_tables").Validated();
    b.Method("GetCosts", &RollSettings::GetCosts, {"isPremium", "numCards"});
}

const RollSettings::Costs& RollSettings::GetCosts(bool isPremium, int32_t numCards) const {
    static constexpr struct {
        int32_t numCards;
        Costs RollSettings::*standard;
        Costs RollSettings::*premium;
    } cByCards[] = {
        {1, &RollSettings::OneCardStandardRollCost, &RollSettings::OneCardPremiumRollCost},
        {2, &RollSettings::TwoCardStandardRollCost, &RollSettings::TwoCardPremiumRollCost},
        {4, &RollSettings::FourCardStandardRollCost, &RollSettings::FourCardPremiumRollCost},
    };
    for (const auto& entry : cByCards) {
        const Costs& costs = this->*(isPremium ? entry.premium : entry.standard);
        if (entry.numCards == numCards && costs) return costs;
    }
    return isPremium ? PremiumRollCost : StandardRollCost;
}

} // namespace Brackwen::Sim::Proto
