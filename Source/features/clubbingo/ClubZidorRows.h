#pragma once
// The people and prizes on the page of club bingo.
//
//     _leaderboardList->Add(New<LeaderboardDataModel>(1, member, *roster.Find(id), bingo, services));
//     _assistedClubMembers->Add(bubble), bubble->TriggerVomit();       // it bursts, and diamonds fly out of it
#include "features/clubbingo/ClubZidorManager.h"
#include "features/people/People.h"
#include "game/loot/LootPreview.h"

namespace Brackwen::Client {

// A number that the player will call.
class ClubZidorBallModel final : public NamedModelCollection {
public:
    explicit ClubZidorBallModel(int32_t value = 0) : BallValue(value) {}
    static void Describe(DescriptionOf<ClubZidorBallModel>& type);

    Own<IntModel> BallValue;
};

class ClubZidorPlayerModel final : public NamedModelCollection {
public:
    ClubZidorPlayerModel(const ClubZidorMember& member, const ClubZidorManager& bingo, const MetaServices& services);
    static void Describe(DescriptionOf<ClubZidorPlayerModel>& type);

    Own<PlayerPortraitModel> playerPortraitModel;
};

class LeaderboardDataModel final : public NamedModelCollection {
public:
    LeaderboardDataModel(int32_t place, const ClubZidorMember& member, const Guild::Member& clubMember,
                         const ClubZidorManager& bingo, const MetaServices& services);
    static void Describe(DescriptionOf<LeaderboardDataModel>& type);

    Own<LongModel> _qzid;
    Own<IntModel> _weeksRankingPosition, _contribution;
    Own<StringModel> _name, _guidRank; // the latter is the rank in the club
    Own<BoolModel> _IsPlayerListItem;
    Own<PlayerPortraitModel> _avatar;
};

// A clubmate whom the player's ball has helped, in a bubble. The player has received the diamonds in it already.
class AssistedClubMemberModel final : public NamedModelCollection {
public:
    AssistedClubMemberModel(const ClubZidorMember& member, const ClubZidorManager& bingo, const MetaServices& services);
    static void Describe(DescriptionOf<AssistedClubMemberModel>& type);

    void TriggerVomit(); // only the first call counts

    Own<PlayerPortraitModel> _playerPortrait;
    Own<StringModel> _name;
    Own<BoolModel> _hasBingod; // the player's ball has filled the clubmate's card
    Own<BoolModel> _isPopped;
    Own<LootVomitModel> _lootVomit;

private:
    Ref<LootVomitData> _vomitData;
};

// A reward that the next full card will give.
class RewardDataModel final : public NamedModelCollection {
public:
    explicit RewardDataModel(const PotentialLoot& loot)
        : _quantity(loot.UpperRange), _name(loot.FriendlyName), _icon(loot.ImageResourceId) {}
    static void Describe(DescriptionOf<RewardDataModel>& type);

    Own<IntModel> _quantity;
    Own<StringModel> _name;
    Own<SpriteModel> _icon;
};

// A prize that the full card has given, until it flies to the HUD.
class BlackoutPrizeModel final : public NamedModelCollection {
public:
    BlackoutPrizeModel(const GeneratedLoot& loot, const Ref<UIActionRegistry>& actions);
    static void Describe(DescriptionOf<BlackoutPrizeModel>& type);

    void Claim();

    Own<IntModel> _quantity;
    Own<StringModel> _name;
    Own<SpriteModel> _icon;
    Own<BoolModel> _showing;
    Own<LootVomitModel> LootVomit;

private:
    const Ref<LootVomitData> _data;
};

} // namespace Brackwen::Client
