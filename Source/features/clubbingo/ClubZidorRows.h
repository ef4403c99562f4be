#pragma once
// Models for the members and prizes on the club bingo page.
//
//     _leaderboardList->Add(New<LeaderboardDataModel>(1, member, *roster.Find(id), bingo, services));
//     _assistedClubMembers->Add(bubble), bubble->TriggerVomit();       // the bubble bursts, and diamonds fly out
#include "features/clubbingo/ClubZidorManager.h"
#include "features/people/People.h"
#include "game/loot/LootPreview.h"

namespace Brackwen::Client {

// One of the player's next balls.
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
    Own<StringModel> _name, _guidRank; // _guidRank is the member's rank in the club
    Own<BoolModel> _IsPlayerListItem;
    Own<PlayerPortraitModel> _avatar;
};

// A bubble with a clubmate whom the player's ball has helped. The player has already received the diamonds in it.
class AssistedClubMemberModel final : public NamedModelCollection {
public:
    AssistedClubMemberModel(const ClubZidorMember& member, const ClubZidorManager& bingo, const MetaServices& services);
    static void Describe(DescriptionOf<AssistedClubMemberModel>& type);

    void TriggerVomit(); // does nothing after the first call

    Own<PlayerPortraitModel> _playerPortrait;
    Own<StringModel> _name;
    Own<BoolModel> _hasBingod; // whether the player's ball has filled the clubmate's card
    Own<BoolModel> _isPopped;
    Own<LootVomitModel> _lootVomit;

private:
    Ref<LootVomitData> _vomitData;
};

// A reward for the next full card.
class RewardDataModel final : public NamedModelCollection {
public:
    explicit RewardDataModel(const PotentialLoot& loot)
        : _quantity(loot.UpperRange), _name(loot.FriendlyName), _icon(loot.ImageResourceId) {}
    static void Describe(DescriptionOf<RewardDataModel>& type);

    Own<IntModel> _quantity;
    Own<StringModel> _name;
    Own<SpriteModel> _icon;
};

// A prize for the last full card, shown until it flies to the HUD.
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
