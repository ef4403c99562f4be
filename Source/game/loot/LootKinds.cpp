#include "game/loot/LootKinds.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/loot/ExcessLoot.h"
#include "game/loot/LootContainers.h"
#include "game/loot/LootEvents.h"
#include "game/loot/PrizeBoxes.h"
#include "game/mail/Mailbox.h"
#include "game/player/Player.h"
#include "game/player/PortraitItems.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/powerups/PowerupInventory.h"
#include "game/resources/ResourceInventory.h"

namespace Brackwen::Sim {

namespace {

constexpr std::string_view cClaimChannel = "StandardLootClaimer", cCantClaim = "Failed to claim loot of type {0}";

int32_t FloorToInt(FixedPointNumber amount) { return GeneratedLoot{.Amount = amount}.WholeAmount(); }

// Adds the loot to the player's stack up to its limit, and sets the loot's amount to the amount added. Returns the
// excess, or 0 if `ignoresCut` is set.
template<class TProto>
FixedPointNumber ClaimStack(LootClaim& claim, GeneratedLoot& loot, StackInventory<TProto>& inventory,
                            bool ignoresCut = false) {
    if (!loot.Proto) { // a patch has removed the content of stored loot; the other loot is still granted
        QzLogger::LogWarning(cClaimChannel, cCantClaim, loot.Type);
        claim.Unclaimed.push_back(loot);
        loot.Amount = {};
        return {};
    }
    const int32_t granted = inventory.Add(loot.Proto.Cast<TProto>(), loot.WholeAmount(), claim.Options.HonorSoftCap);
    const FixedPointNumber cut = loot.Amount - granted;
    loot.Amount = FixedPointNumber(granted);
    if (granted != 0) claim.Claimed.push_back(loot);
    if (ignoresCut) return {};
    if (cut != 0) claim.Unclaimed.push_back({.Type = loot.Type, .Proto = loot.Proto, .Amount = cut});
    return cut;
}

void ClaimResource(LootClaim& claim, GeneratedLoot& loot) {
    ResourceInventory& resources = *claim.Sim.Resources();
    const FixedPointNumber cut = ClaimStack(claim, loot, resources, claim.Options.IgnoreUnclaimedResources);
    if (loot.Amount == 0 && cut == 0) return;
    const auto resource = loot.Proto.Cast<ProtoResource>();
    claim.Sim.Publish(ResourceGrantedEvent{.Proto = resource,
                                           .Amount = loot.WholeAmount(),
                                           .UnclaimedAmount = FloorToInt(cut),
                                           .Balance = resources.At(resource.ProtoID())->StackCount(),
                                           .ExtraData = claim.Options.ExtraData});
    if (cut >= 1) GrantExcessLoot(claim.Sim, resource.Proto(), FloorToInt(cut));
}

void ClaimPowerup(LootClaim& claim, GeneratedLoot& loot) {
    PowerupInventory& powerups = *claim.Sim.Powerups();
    const FixedPointNumber cut = ClaimStack(claim, loot, powerups);
    if (loot.Amount == 0 && cut == 0) return;
    claim.Sim.Publish(PowerupGrantedEvent{.Proto = loot.ProtoAs<ProtoPowerup>(),
                                          .Amount = loot.WholeAmount(),
                                          .UnclaimedAmount = FloorToInt(cut),
                                          .Balance = powerups.At(loot.Proto.ProtoID())->StackCount(),
                                          .ExtraData = claim.Options.ExtraData});
}

// Adds the experience and grants the rewards of all levels that the player reaches. If these rewards contain
// experience, a nested call grants the rewards of any further levels.
void ClaimExperience(LootClaim& claim, GeneratedLoot& loot) {
    Player& player = *claim.Sim.Player();
    const int32_t before = player.Level();
    const int64_t xp = int64_t{player.XP()} + loot.WholeAmount();
    const int32_t reached = player.SetXP(static_cast<int32_t>(std::clamp<int64_t>(xp, 0, INT32_MAX)));
    claim.Claimed.push_back(loot);
    if (claim.Sim.IsPayingAwards) return;
    for (int32_t level = before + 1; level <= reached; ++level)
        ClaimLoot(claim.Sim, RollLoot(*player.Proto()->GetLoot(level), New<LootMetaSimContext>(RefTo(&claim.Sim))));
}

// Records the loot as claimed and returns its content. If a patch has removed the content, records the loot as
// unclaimed and returns null.
template<class T>
Ref<T> RecordClaim(LootClaim& claim, const GeneratedLoot& loot, std::string_view warning = cCantClaim) {
    Ref<T> proto = loot.ProtoAs<T>();
    (proto ? claim.Claimed : claim.Unclaimed).push_back(loot);
    if (!proto) QzLogger::LogWarning(cClaimChannel, warning, loot.Type);
    return proto;
}

void ClaimGlobalPowerup(LootClaim& claim, GeneratedLoot& loot) {
    if (const auto powerup = RecordClaim<ProtoGlobalPowerup>(claim, loot))
        claim.Sim.GlobalPowerups()->AddPowerupTime(powerup, loot.Time);
}

void ClaimTitle(LootClaim& claim, GeneratedLoot& loot) {
    const auto title = RecordClaim<ProtoPlayerTitleOption>(claim, loot);
    if (!title) return;
    claim.Sim.Titles.Add(title);
    claim.Sim.Publish(PlayerTitleOptionGrantedEvent{title});
}

void ClaimPortrait(LootClaim& claim, GeneratedLoot& loot) {
    const auto portrait = RecordClaim<ProtoPortraitOption>(
        claim, loot, "Failed to claim GeneratedPortraitItemLoot, portrait proto was null.");
    if (!portrait) return;
    PortraitItemInventory& owned = *claim.Sim.PortraitItems();
    owned.Add(New<PortraitItem>(portrait, owned.Count()), true);
    claim.Sim.Publish(PortraitItemGrantedEvent{portrait});
}

void ClaimPrizeBox(LootClaim& claim, GeneratedLoot& loot) { // the player opens the box later, with a command
    const auto box =
        RecordClaim<ProtoPrizeBox>(claim, loot, "Failed to claim GeneratedPrizeBoxLoot, PrizeBox was null.");
    if (!box) return;
    if (const int32_t count = loot.WholeAmount(); count > 0) {
        claim.Sim.UnopenedPrizeBoxes[box] += count;
        std::vector<std::string>& sources = claim.Sim.PrizeBoxSources[box];
        sources.insert(sources.end(), static_cast<size_t>(count), claim.Options.Source);
    }
    claim.Sim.Publish(PrizeBoxGrantedEvent{box, loot.WholeAmount()});
}

void ClaimMail(LootClaim& claim, GeneratedLoot& loot) {
    IMailSystem* mailSystem = claim.Options.Mail ? claim.Options.Mail : &claim.Sim.Mailbox();
    if (!mailSystem->IsReady()) return QzLogger::LogWarning(cClaimChannel, cCantClaim, loot.Type);
    if (const auto mail = RecordClaim<IMailSystem::SystemMail>(claim, loot))
        mailSystem->SendSystemMailMessage(claim.Sim, mail);
}

void RejectContainer(LootClaim&, GeneratedLoot&) {
    QzLogger::LogError(cClaimChannel, "LootContainers cannot be claimed like standard loot.  Contained loot should be "
                                      "rolled for and granted without trying to grant a LootContainer.");
}

void SetAmounts(PotentialLoot& preview, const LootRange& range, int32_t defaultAmount) {
    preview.LowerRange = range.Min.value_or(defaultAmount);
    preview.UpperRange = range.Max.value_or(defaultAmount);
}

bool PreviewStack(PotentialLoot& preview, const Ref<ProtoIdentifiable>& proto, const LootRange& range) {
    const auto resource = proto.Cast<ProtoResource>();
    preview.FriendlyName = TextOf(resource->FriendlyName);
    preview.FriendlyDescription = TextOf(resource->FriendlyDescription);
    preview.ImageResourceId = resource->Icon;
    SetAmounts(preview, range, 0);
    return true;
}

bool PreviewResource(PotentialLoot& preview, const Ref<ProtoIdentifiable>& proto, const LootRange& range) {
    PreviewStack(preview, proto, range);
    preview.LowerRange = FloorToInt(FixedPointNumber::Ceil(range.Multiplier * preview.LowerRange));
    preview.UpperRange = FloorToInt(FixedPointNumber::Ceil(range.Multiplier * preview.UpperRange));
    preview.ProtoName = proto->ProtoName();
    preview.Quality = proto.Cast<ProtoResource>()->Quality;
    return true;
}

bool PreviewCharacterExperience(PotentialLoot& preview, const Ref<ProtoIdentifiable>&, const LootRange& range) {
    preview.FriendlyName = Translated("Experience");
    preview.ImageResourceId = "UI/ResourceIcons/icon_placeholder";
    SetAmounts(preview, range, 1);
    preview.UpperRange = std::max(preview.LowerRange, preview.UpperRange);
    return true;
}

bool PreviewExperience(PotentialLoot& preview, const Ref<ProtoIdentifiable>&, const LootRange& range) {
    preview.FriendlyName = Translated("Player Experience");
    preview.FriendlyDescription = Translated(cAboutExperience);
    preview.ImageResourceId = "UI/ResourceIcons/icon_xp";
    SetAmounts(preview, range, 1);
    return preview.LowerRange != 0 || preview.UpperRange != 0;
}

bool PreviewGlobalPowerup(PotentialLoot& preview, const Ref<ProtoIdentifiable>& proto, const LootRange&) {
    const auto powerup = proto.Cast<ProtoGlobalPowerup>();
    preview.FriendlyName = TextOf(powerup->Name);
    preview.FriendlyDescription = TextOf(powerup->Description);
    preview.ImageResourceId = powerup->Icon;
    preview.LowerRange = static_cast<int32_t>(preview.Time.TotalMinutes());
    return true;
}

bool PreviewTitle(PotentialLoot& preview, const Ref<ProtoIdentifiable>& proto, const LootRange&) {
    const auto title = proto.Cast<ProtoPlayerTitleOption>();
    preview.FriendlyName = TextOf(title->Title);
    preview.FriendlyDescription = TextOf(title->FriendlyDescription ? title->FriendlyDescription : title->Title);
    preview.ImageResourceId = "UI/Toasters/Toaster_Title_Icon";
    return true;
}

bool PreviewPortrait(PotentialLoot& preview, const Ref<ProtoIdentifiable>& proto, const LootRange&) {
    const auto portrait = proto.Cast<ProtoPortraitOption>();
    preview.FriendlyName = Translated(portrait->FriendlyName);
    preview.FriendlyDescription = Translated(portrait->FriendlyDescription);
    preview.ImageResourceId = portrait->Image;
    return true;
}

template<class T> constexpr const Storage* cRefTo = &StorageOf<ProtoRef<T>>::cStorage;

} // namespace

QZ_ENUMERATION(LootType, None, Resource, Powerup, Gear, CharacterExperience, PlayerExperience, MetaCharacter,
               LootContainer, Mail, GlobalPowerup, PlayerTitleOption, PortraitItem, PrizeBox, BattlePassEmptyMilestone)

static const LootKind cKinds[] = {
    {.Type = LootType::Resource,
     .JsonName = "resource",
     .HasAmount = true,
     .Key = "resource",
     .Reference = cRefTo<ProtoResource>,
     .RequiredAs = "resource",
     .Claim = ClaimResource,
     .Preview = PreviewResource},
    {.Type = LootType::Powerup,
     .JsonName = "powerup",
     .IsReadFromJson = false,
     .HasAmount = true,
     .Key = "powerup",
     .Reference = cRefTo<ProtoPowerup>,
     .RequiredAs = "powerup",
     .Claim = ClaimPowerup},
    {.Type = LootType::CharacterExperience,
     .JsonName = "meta_char_xp",
     .IsReadFromJson = false,
     .HasAmount = true,
     .Preview = PreviewCharacterExperience},
    {.Type = LootType::PlayerExperience,
     .JsonName = "player_xp",
     .HasAmount = true,
     .Claim = ClaimExperience,
     .Preview = PreviewExperience},
    {.Type = LootType::LootContainer,
     .JsonName = "loot_container",
     .HasAmount = true,
     .Key = "loot_container",
     .Reference = cRefTo<ProtoLootContainer>,
     .RequiredAs = "loot_container",
     .Claim = RejectContainer,
     .Preview = PreviewStack},
    {.Type = LootType::Mail,
     .JsonName = "mail",
     .Key = "template",
     .Reference = cRefTo<IMailSystem::SystemMail>,
     .RequiredAs = "template",
     .Claim = ClaimMail},
    {.Type = LootType::GlobalPowerup,
     .JsonName = "global_powerup",
     .Key = "proto",
     .Reference = cRefTo<ProtoGlobalPowerup>,
     .RequiredAs = "proto",
     .Claim = ClaimGlobalPowerup,
     .Preview = PreviewGlobalPowerup},
    {.Type = LootType::PlayerTitleOption,
     .JsonName = "player_title_option",
     .Key = "proto",
     .Reference = cRefTo<ProtoPlayerTitleOption>,
     .RequiredAs = "proto",
     .Claim = ClaimTitle,
     .Preview = PreviewTitle},
    {.Type = LootType::PortraitItem,
     .JsonName = "portrait_item",
     .Key = "proto",
     .Reference = cRefTo<ProtoPortraitOption>,
     .RequiredAs = "proto",
     .Claim = ClaimPortrait,
     .Preview = PreviewPortrait},
    {.Type = LootType::PrizeBox,
     .JsonName = "prize_box",
     .IsReadFromJson = false,
     .HasAmount = true,
     .Key = "proto",
     .Reference = cRefTo<ProtoPrizeBox>,
     .RequiredAs = "prize_box",
     .Claim = ClaimPrizeBox,
     .Preview = PreviewStack},
};

const LootKind* LootKind::Find(LootType type) {
    const auto kind = std::ranges::find(cKinds, type, &LootKind::Type);
    return kind == std::end(cKinds) ? nullptr : kind;
}

const LootKind* LootKind::FindByJson(std::string_view jsonName) {
    const auto kind = std::ranges::find(cKinds, jsonName, &LootKind::JsonName);
    return kind == std::end(cKinds) ? nullptr : kind;
}

} // namespace Brackwen::Sim
