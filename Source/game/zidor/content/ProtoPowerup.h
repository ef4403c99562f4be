#pragma once
// A powerup helps the player in a round. It takes effect when its space is daubed, or as soon as it is activated.
// Players own powerups like any other resource.
//
//     "power_ups": {"two_daubs": {"behavior": "FreeDaub", "amount": 2, "rarity": "quality.common", "score_exp": 1},
//                   "bomb": {"behavior": "DaubSpaces", "rarity": "quality.rare", "score_exp": 5,
//                            "daub_sets": [{"spaces": ["GetSpace(Space.CardIndex, 0, Space.Column)"]}]}}
#include "core/numbers/FixedPointNumber.h"
#include "game/ProtoRequirement.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/resources/ProtoResource.h"
#include "game/zidor/content/BetContext.h"
#include "game/zidor/content/CardSpaceContexts.h"
#include "game/zidor/content/PowerupEntries.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Proto {

class ProtoQuality;
class ProtoZidorRoom;

enum class PowerupBehavior : int32_t {
    TreasureChest,
    Chips,
    OtherCurrency,
    XP,
    FreeDaub,
    InstantZidor,
    Multiplier_Currency,
    Multiplier_XP,
    CooldownRemoval,
    DaubSpaces,
    DaubRandomAdjacentSpaces,
    DaubRandomAdjacentSpacesAround,
    SingeRoomFreeDaub,
    ChainDaubSpace,
};
void Describe(DescriptionOf<PowerupBehavior>& type);

// Live events may replace a powerup with another of the same category.
enum class PowerupCategory : int32_t { None, Diamonds, ClubZidorBalls, TreasureChest, Chips, EventMemorabilia };
void Describe(DescriptionOf<PowerupCategory>& type);

enum class PowerupAddToCardVfx : int32_t {
    TrailingSparks,
    Beam,
    GongOrbTrail,
    SweetHeartTrail,
    FastFireTrail,
    RoyalCharmTrail,
    YetiChaseTrail,
};
void Describe(DescriptionOf<PowerupAddToCardVfx>& type);

// The context for the score of a powerup in a rolled bundle.
class IRolledPowerupContext {
public:
    static void Describe(DescriptionOf<IRolledPowerupContext>& type);
    virtual ~IRolledPowerupContext() = default;

    virtual Ref<ProtoZidorRoom> ZidorRoom() const = 0;
    virtual Ref<ProtoPowerup> Powerup() const = 0;
    virtual int32_t ReelIndex() const = 0; // the powerup's index in the bundle
    virtual bool BundleContainsEarlierPowerup(const Ref<ProtoPowerup>& powerup) const = 0;
    virtual bool BundleContainsLaterPowerup(const Ref<ProtoPowerup>& powerup) const = 0;
};

// A set of spaces that a powerup daubs.
class ProtoDaubSet final : public ProtoComponent {
public:
    class Cursor {
    public:
        Cursor(const ProtoDaubSet& set, const Ref<ICardSpaceContext>& context);
        bool Next();
        const Ref<SpaceData>& Current() const { return _space; } // may be null

    private:
        Ref<const ProtoDaubSet> _set;
        Ref<ICardSpaceContext> _context;
        size_t _next = 0;
        Ref<SpaceData> _space;
    };

    static void Describe(DescriptionOf<ProtoDaubSet>& type);

    // Evaluates the spaces lazily, so that each expression sees the daubs made during the iteration.
    Enumerable<Cursor> GetValidDaubedSpaces(const Ref<ICardSpaceContext>& context) const {
        return Enumerable(Cursor(*this, context));
    }

    Array<Ref<Express::CompiledExpression<ICardSpaceContext, Ref<SpaceData>>>> SpaceExps;
    Ref<ProtoRequirement<ICardSpaceContext>> SetRequirements; // if they aren't met, the set is empty
    Ref<ProtoRequirement<IPotentialPowerupDaubContext>> SpaceRequirements;
};

class ProtoPowerup final : public ProtoResource {
public:
    static void Describe(DescriptionOf<ProtoPowerup>& type);
    void Validate(IValidationServices& services) override;
    int32_t GetQuality() const override; // the value of `Rarity`

    // Compares the ids, because a content patch may replace the object of a powerup.
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return ProtoIdentifiable::ProtoID(); }

    ProtoRef<ProtoQuality> Rarity;
    FixedPointNumber BaseScore = FixedPointNumber::One;
    Ref<Express::CompiledExpression<IRolledPowerupContext, FixedPointNumber>> ScoreExp;
    PowerupCategory Category = PowerupCategory::None;

    PowerupBehavior Behavior = PowerupBehavior::TreasureChest;
    int32_t Amount = 0;        // number of spaces to daub, if they are chosen at random
    bool PlacedOnCard = false; // activating the powerup places it on all open cards
    bool IsSubSymbol = false;  // occupies the second of a space's two powerup slots
    bool CasinoSpecific = false;
    int32_t ActivationLimit = 0;
    int32_t DaubLimit = 0; // number of daubs after which the powerup is removed from the other cards; 0: never
    TimeSpan InitialDaubDelay;
    Array<Ref<ProtoDaubSet>> DaubSets;
    // True for spaces that the powerup avoids unless no other space is free.
    Array<Ref<Express::CompiledExpression<ICardSpaceContext, bool>>> ExclusionZones;
    Ref<LootTable<PowerupContext>> BuiltInLoot; // for rooms without a loot table for this powerup
    // If set, a random powerup from this table is placed on the card instead.
    Ref<ProtoRandomTable<PowerupContext, PowerupBundlePowerupEntry>> PowerupsTable;

    // Presentation in the client.
    Ref<LocalizedString> RewardScreenName, DaubFlyoff, ActivateFlyoff, DescriptionText1, DescriptionText2;
    std::string DemoImage, Template, DaubTemplate, CardBackground, OnBoardIcon;
    std::string DaubSound, ActiveCardSound, FlyInSound;
    bool HideInPaytables = false;
    float AnimTime = 0, RotateAnimTime = 0; // in seconds; AnimTime is the duration of one step
    int32_t RotateFullCycleTime = 0;
    PowerupAddToCardVfx AddToCardVfx = PowerupAddToCardVfx::TrailingSparks;
    int32_t VomitAmount = 10; // number of particles
    int32_t MaxCardVfxAppear = 0;
    float PowerUpIconOpacity = 0.7f;
};

// The powerups that the debug tools offer.
class ProtoCheatPowerups final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoCheatPowerups>& type);

    Array<ProtoRef<ProtoPowerup>> Powerups;
};

} // namespace Brackwen::Sim::Proto
