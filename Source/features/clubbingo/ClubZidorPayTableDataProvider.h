#pragma once
// The help dialog for club bingo. It explains the game, and lists the rewards for each full card of a week.
//
//     panels->Open<ClubZidorPayTableDataProvider>(New<ClubZidorPayTableIntent>(clubBingo));
#include "features/prebingo/paytable/PayTableDataProvider.h"
#include "game/clubbingo/ProtoClubZidor.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

struct ClubZidorPayTableIntent final : IntentRecord {
    explicit ClubZidorPayTableIntent(Ref<Sim::Proto::ProtoClubZidor> clubBingo) : ClubZidorRoom(std::move(clubBingo)) {}
    const Ref<Sim::Proto::ProtoClubZidor> ClubZidorRoom;
};

// The rewards for one full card. The last tier's rewards also apply to all further cards.
class ClubTierRewardPrize final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<ClubTierRewardPrize>& type);

    Own<IntModel> Tier;                          // starts at 1
    Own<DictionaryModel<IntModel>> RewardsModel; // maximum amounts by resource name, such as "stamina"
};

class ClubZidorPayTableDataProvider final : public PagedDialogDataProvider {
public:
    static constexpr DialogPlace cDialog{"PagedDialog", UILayerId::LocalPopupLayer6};
    static void Describe(DescriptionOf<ClubZidorPayTableDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a ClubZidorPayTableIntent

    Own<ArrayModel> ClubTierRewards; // ClubTierRewardPrize

private:
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
};

} // namespace Brackwen::Client
