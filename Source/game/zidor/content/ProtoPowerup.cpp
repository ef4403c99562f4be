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

COMPONENT(ProtoDaubSet, KEY(SpaceExps, "spaces").Required("Powerup daub_set must specify at least 1 space to daub."),
          KEY(SetRequirements, "set_requirements").Validated(),
          KEY(SpaceRequirements, "space_requirements").Validated())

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
    KEY(RewardScreenName, "reward_screen_name");
    KEY(Rarity, "rarity").Required("Must define a quality proto in `quality` field");
    KEY(BaseScore, "base_score");
    KEY(ScoreExp, "score_exp").Required("'score_exp' must be defined for all powerups");
    KEY(DemoImage, "demo_image");
    KEY(Behavior, "behavior");
    KEY(ActivationLimit, "activation_limit");
    KEY(DaubLimit, "daub_limit");
    KEY(InitialDaubDelay, "initial_daub_delay");
    KEY(PlacedOnCard, "placed_on_card");
    KEY(CasinoSpecific, "casino_specific");
    KEY(HideInPaytables, "hide_in_paytables");
    KEY(Amount, "amount");
    KEY(Template, "prefab");
    KEY(DaubTemplate, "daub_prefab");
    KEY(Category, "category");
    KEY(DaubSound, "daub_sound");
    KEY(ActiveCardSound, "active_card_sound");
    KEY(DaubFlyoff, "daub_flyoff");
    KEY(ActivateFlyoff, "activate_flyoff");
    KEY(DaubSets, "daub_sets").Validated();
    KEY(ExclusionZones, "exclusion_zones");
    KEY(BuiltInLoot, "built_in_loot").Validated();
    KEY(PowerupsTable, "powerups_table").Validated();
    KEY(AnimTime, "anim_time");
    KEY(RotateAnimTime, "rotate_anim_time");
    KEY(RotateFullCycleTime, "rotate_full_cycle_time");
    KEY(CardBackground, "card_background");
    KEY(AddToCardVfx, "add_to_card_vfx");
    KEY(VomitAmount, "vomit_amount");
    KEY(OnBoardIcon, "onboard_icon");
    KEY(IsSubSymbol, "is_sub_symbol");
    KEY(DescriptionText1, "description_text1");
    KEY(DescriptionText2, "description_text2");
    KEY(FlyInSound, "fly_in_sound");
    KEY(MaxCardVfxAppear, "max_vfx_start_on_card");
    KEY(PowerUpIconOpacity, "power_up_icon_opacity");
}

void ProtoPowerup::Validate(IValidationServices& services) {
    ProtoResource::Validate(services);
    if (Behavior == PowerupBehavior::DaubSpaces && DaubSets.empty())
        services.RecordError(Format("ProtoPowerup {0} with behavior {1} must have at least one item in daub_sets.",
                                    ProtoPath(), Behavior));
    if (!(PowerUpIconOpacity >= 0 && PowerUpIconOpacity <= 1))
        services.RecordError("'power_up_icon_opacity' must be a float between 0 and 1");
}

bool ProtoPowerup::Equals(const Object& other) const {
    const auto* powerup = dynamic_cast<const ProtoPowerup*>(&other);
    return powerup && powerup->ProtoID() == ProtoID();
}

CONTENT(ProtoCheatPowerups, Category("cheat_powerups"), KEY(Powerups, "data").Resolved())

} // namespace Brackwen::Sim::Proto
