#pragma once
// Shows and announces each called ball, and helps the player to find it.
//
//     balls->SetUp(*sim, connectivity);         // for each round
//     balls->OnBallCalled({time, 17, …});
//     balls->StopListening();                   // the round is over
#include "features/room/BallCallManager.h"
#include "features/room/CardPages.h"
#include "features/room/Daubing.h"
#include "features/room/ZidorGameAudioManager.h"

namespace Brackwen::Client {

class BallCalls final : public RoundPart {
public:
    BallCalls(const Ref<RoundContext>& round, Ref<CardPages> pages, Ref<Daubing> daubs)
        : RoundPart(round), _pages(std::move(pages)), _daubs(std::move(daubs)),
          _manager(New<BallCallManager>(round->Clock)), _voice(New<ZidorGameAudioManager>(round->Audio)) {}
    void StopListening() override;
    void SetUp(const ZidorSim& sim, const Ref<ConnectivityConfiguration>& connectivity);
    void Update() { _manager->Update(); }

    void OnBallCalled(const BallCalledEvent& called);

private:
    void HelpToDaub(const Ref<CardModel>& card, const Ref<CardSpaceModel>& space);
    Task<> HintAtOtherPage(Ref<CardModel> card, Ref<CardSpaceModel> space);
    Task<> AutoDaub(Ref<CardModel> card, Ref<CardSpaceModel> space);
    Task<> ShowDaubHint(Ref<CardModel> card, Ref<CardSpaceModel> space);
    Ref<ProtoZidorColumnCollection::ZidorColumn> GetZidorColumn(int32_t number) const;

    const Ref<CardPages> _pages;
    const Ref<Daubing> _daubs;
    const Ref<BallCallManager> _manager;
    const Ref<ZidorGameAudioManager> _voice;
    bool _suggestsDaub = false; // true at first if the player has never played
};

} // namespace Brackwen::Client
