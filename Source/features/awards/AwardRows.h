#pragma once
// The rows of the awards dialog: the awards for each bingo, their multipliers, and the leaderboard.
#include "features/room/RoomModels.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Client {

class AwardSummaryModel final : public NamedModelCollection {
public:
    AwardSummaryModel(std::string friendlyName, const std::vector<GeneratedLoot>& loot,
                      const Ref<MetaSimulation>& player);
    static void Describe(DescriptionOf<AwardSummaryModel>& type);

    const int32_t Chips;  // the chips in the loot
    int32_t Rank = Chips; // the highest comes first

    Own<BoolModel> IsShowing{true};
    Own<StringModel> FriendlyName, Award;
};

// A powerup that multiplies the round's awards.
class ModifierModel final : public NamedModelCollection {
public:
    explicit ModifierModel(const Ref<ProtoPowerup>& proto)
        : Proto(proto), FriendlyName(TextOf(proto->RewardScreenName)), MultiplierValue(2) {}
    static void Describe(DescriptionOf<ModifierModel>& type);

    const Ref<ProtoPowerup> Proto;

    Own<StringModel> FriendlyName;
    Own<IntModel> MultiplierValue;
    Own<BoolModel> IsShowing;
};

class LeaderBoardPlayerModel final : public NamedModelCollection {
public:
    explicit LeaderBoardPlayerModel(std::string name = {}, int32_t place = -1, int32_t chips = 0)
        : Chips(chips), Name(std::move(name)) {
        SetPlace(place);
    }
    static void Describe(DescriptionOf<LeaderBoardPlayerModel>& type);

    void SetPlace(int32_t place);
    void SetPlayer(const MetaSimulation& player, IProtoResolver& content); // for the player on this device

    Own<StringModel> PlaceString; // such as "1st"
    Own<IntModel> PlaceInt, Chips;
    Own<BoolModel> IsPlayer;
    Own<StringModel> Name, Title;
    Own<PlayerPortraitModel> Portrait;
};

int32_t ChipsIn(const std::vector<GeneratedLoot>& loot);

} // namespace Brackwen::Client
