#pragma once
// Shows and announces each called ball, and helps the player find its number on the cards.
//
//     balls->SetUp(*sim, connectivity);         // at the start of each round
//     balls->OnBallCalled({time, 17, …});
//     balls->StopListening();                   // at the end of the round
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
    bool _suggestsDaub = false; // true in the player's first round until a daub hint has been shown
};

} // namespace Brackwen::Client
