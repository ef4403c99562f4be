#include "game/zidor/content/ProtoPowerup.h"

#include "game/quests/Stickers.h"
#include "game/zidor/cards/ZidorCardData.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/round/ZidorSim.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(PowerupBehavior, TreasureChest, Chips, OtherCurrency, XP, FreeDaub, InstantZidor, Multiplier_Currency,
               Multiplier_XP, CooldownRemoval, DaubSpaces, DaubRandomAdjacentSpaces, DaubRandomAdjacentSpacesAround,
               SingeRoomFreeDaub, ChainDaubSpace)
QZ_ENUMERATION(PowerupCategory, None, Diamonds, ClubZidorBalls, TreasureChest, Chips, EventMemorabilia)
QZ_ENUMERATION(PowerupAddToCardVfx, TrailingSparks, Beam, GongOrbTrail, SweetHeartTrail, FastFireTrail, RoyalCharmTrail,
               YetiChaseTrail)

void IRolledPowerupContext::Describe(DescriptionOf<IRolledPowerupContext>& type) {
    using Rolled = IRolledPowerupContext;
    type.Property("ZidorRoom", &Rolled::ZidorRoom);
    type.Property("Powerup", &Rolled::Powerup);
    type.Property("ReelIndex", &Rolled::ReelIndex);
    type.Method("BundleContainsEarlierPowerup", &Rolled::BundleContainsEarlierPowerup, {"powerup"});
    type.Method("BundleContainsLaterPowerup", &Rolled::BundleContainsLaterPowerup, {"powerup"});
}

QZ_CONTENT_PART(ProtoDaubSet,
                QZ_KEY(SpaceExps, "spaces").Required("Powerup daub_set must specify at least 1 space to daub."),
                QZ_KEY(SetRequirements, "set_requirements").Validated(),
                QZ_KEY(SpaceRequirements, "space_requirements").Validated())

ProtoDaubSet::Cursor::Cursor(const ProtoDaubSet& set, const Ref<ICardSpaceContext>& context)
    : _set(RefTo(&set)), _context(context) {}

bool ProtoDaubSet::Cursor::Next() {
    if (_next == 0 && _set->SetRequirements && !_set->SetRequirements->CheckRequirements(_context))
        _next = _set->SpaceExps.size();
    while (_next < _set->SpaceExps.size()) {
        _space = _set->SpaceExps[_next++]->Evaluate(_context);
        if (!_set->SpaceRequirements ||
            _set->SpaceRequirements->CheckRequirements(New<PotentialPowerupDaubContext>(*_context, _space)))
            return true;
    }
    return false;
}

void ProtoPowerup::Describe(DescriptionOf<ProtoPowerup>& type) {
    ProtoDescription b(type);
    b.Category("power_ups").Base<ProtoResource>();
    QZ_KEY(RewardScreenName, "reward_screen_name");
    QZ_KEY(Rarity, "rarity").Required("Must define a quality proto in `quality` field");
    QZ_KEY(BaseScore, "base_score");
    QZ_KEY(ScoreExp, "score_exp").Required("'score_exp' must be defined for all powerups");
    QZ_KEY(DemoImage, "demo_image");
    QZ_KEY(Behavior, "behavior");
    QZ_KEY(ActivationLimit, "activation_limit");
    QZ_KEY(DaubLimit, "daub_limit");
    QZ_KEY(InitialDaubDelay, "initial_daub_delay");
    QZ_KEY(PlacedOnCard, "placed_on_card");
    QZ_KEY(CasinoSpecific, "casino_specific");
    QZ_KEY(HideInPaytables, "hide_in_paytables");
    QZ_KEY(Amount, "amount");
    QZ_KEY(Template, "prefab");
    QZ_KEY(DaubTemplate, "daub_prefab");
    QZ_KEY(Category, "category");
    QZ_KEY(DaubSound, "daub_sound");
    QZ_KEY(ActiveCardSound, "active_card_sound");
    QZ_KEY(DaubFlyoff, "daub_flyoff");
    QZ_KEY(ActivateFlyoff, "activate_flyoff");
    QZ_KEY(DaubSets, "daub_sets").Validated();
    QZ_KEY(ExclusionZones, "exclusion_zones");
    QZ_KEY(BuiltInLoot, "built_in_loot").Validated();
    QZ_KEY(PowerupsTable, "powerups_table").Validated();
    QZ_KEY(AnimTime, "anim_time");
    QZ_KEY(RotateAnimTime, "rotate_anim_time");
    QZ_KEY(RotateFullCycleTime, "rotate_full_cycle_time");
    QZ_KEY(CardBackground, "card_background");
    QZ_KEY(AddToCardVfx, "add_to_card_vfx");
    QZ_KEY(VomitAmount, "vomit_amount");
    QZ_KEY(OnBoardIcon, "onboard_icon");
    QZ_KEY(IsSubSymbol, "is_sub_symbol");
    QZ_KEY(DescriptionText1, "description_text1");
    QZ_KEY(DescriptionText2, "description_text2");
    QZ_KEY(FlyInSound, "fly_in_sound");
    QZ_KEY(MaxCardVfxAppear, "max_vfx_start_on_card");
    QZ_KEY(PowerUpIconOpacity, "power_up_icon_opacity");
}

void ProtoPowerup::Validate(IValidationServices& services) {
    ProtoResource::Validate(services);
    if (Behavior == PowerupBehavior::DaubSpaces && DaubSets.empty())
        services.RecordError(Format("ProtoPowerup {0} with behavior {1} must have at least one item in daub_sets.",
                                    ProtoPath(), Behavior));
    if (!(PowerUpIconOpacity >= 0 && PowerUpIconOpacity <= 1))
        services.RecordError("'power_up_icon_opacity' must be a float between 0 and 1");
}

int32_t ProtoPowerup::GetQuality() const { return Rarity ? Rarity->Value : 0; }

bool ProtoPowerup::Equals(const Object& other) const {
    const auto* powerup = dynamic_cast<const ProtoPowerup*>(&other);
    return powerup && powerup->ProtoID() == ProtoID();
}

QZ_CONTENT(ProtoCheatPowerups, Category("cheat_powerups"), QZ_KEY(Powerups, "data").Resolved())

} // namespace Brackwen::Sim::Proto
