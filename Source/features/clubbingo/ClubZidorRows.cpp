#include "features/clubbingo/ClubZidorRows.h"

#include "features/rewards/RewardFlights.h"
#include "game/HardCodedProtoIDs.h"
#include "game/resources/ProtoResource.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

namespace Resources = HardCodedProtoIDs::Resources;

QZ_SCREEN_DATA(ClubZidorBallModel, NamedModelCollection, BallValue)
QZ_SCREEN_DATA(ClubZidorPlayerModel, NamedModelCollection, playerPortraitModel)
QZ_SCREEN_DATA(LeaderboardDataModel, NamedModelCollection, _qzid, _weeksRankingPosition, _contribution, _name,
               _guidRank, _IsPlayerListItem, _avatar)
QZ_SCREEN_DATA(AssistedClubMemberModel, NamedModelCollection, _playerPortrait, _name, _hasBingod, _isPopped, _lootVomit)
QZ_SCREEN_DATA(RewardDataModel, NamedModelCollection, _quantity, _name, _icon)
QZ_SCREEN_DATA(BlackoutPrizeModel, NamedModelCollection, _quantity, _name, _icon, _showing, LootVomit)

// Shows the portrait from the member's profile, or the one from the club's document until the profile is loaded.
static void ShowPortrait(PlayerPortraitModel& portrait, const ClubZidorMember& member, const ClubZidorManager& bingo,
                         const MetaServices& services) {
    if (const auto* profile = bingo.SocialPlayerProfiles.Find(member.Qzid))
        portrait.Set(**profile, *services.Resolver);
    else
        portrait.Set(member.PortraitID, member.BadgeID, member.FrameID, false);
}

ClubZidorPlayerModel::ClubZidorPlayerModel(const ClubZidorMember& member, const ClubZidorManager& bingo,
                                           const MetaServices& services) {
    ShowPortrait(*playerPortraitModel, member, bingo, services);
}

LeaderboardDataModel::LeaderboardDataModel(int32_t place, const ClubZidorMember& member,
                                           const Guild::Member& clubMember, const ClubZidorManager& bingo,
                                           const MetaServices& services)
    : _qzid(member.Qzid), _weeksRankingPosition(place), _contribution(member.Contribution), _name(clubMember.Name),
      _guidRank(Format("{0}", clubMember.Rank)), _IsPlayerListItem(member.Qzid == bingo.Qzid()) {
    ShowPortrait(*_avatar, member, bingo, services);
}

AssistedClubMemberModel::AssistedClubMemberModel(const ClubZidorMember& member, const ClubZidorManager& bingo,
                                                 const MetaServices& services)
    : _name(bingo.GetGuildMemberData(member.Qzid).MemberName), _hasBingod(member.ZidorCard->HasBlackedOut()) {
    ShowPortrait(*_playerPortrait, member, bingo, services);
    const bool isLast = _hasBingod->Value();
    const int32_t diamonds = isLast ? bingo.Proto()->BlackoutRewardAmount : bingo.Proto()->CellDaubRewardAmount;
    _vomitData =
        LootVomitProvider::GenerateLootVomitData({.Type = LootType::Resource,
                                                  .Proto = services.Content<ProtoResource>(Resources::Diamonds),
                                                  .Amount = FixedPointNumber(diamonds)});
    _vomitData->Type = LootVomitType::ClubZidorAssistedMember;
    _vomitData->WhenArrived([actions = services.Actions, diamonds, seconds = isLast ? 1.0f : 0.15f] {
        actions->TryTriggerAction("increment_HUD_diamonds", IncrementHUDParam{seconds, diamonds});
    });
}

void AssistedClubMemberModel::TriggerVomit() {
    if (_isPopped->Set(true)) _lootVomit->Set(_vomitData);
}

BlackoutPrizeModel::BlackoutPrizeModel(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions)
    : _data(FlightToHUD(loot, actions)) {
    _quantity->Set(_data->Quantity);
    _icon->Set(_data->SpriteId);
    if (const auto resource = loot.ProtoAs<ProtoResource>()) _name->Set(TextOf(resource->FriendlyName));
}

void BlackoutPrizeModel::Claim() {
    LootVomit->Set(_data);
    _showing->Set(false);
}

} // namespace Brackwen::Client
