#pragma once
// Shows bingos and jackpots as they are called, and the number of bingos left.
//
//     calls->Update();                          // every frame; shows the bingos that the room has confirmed
#include "features/room/Daubing.h"

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::LocalPlayerCalledJackpotEvent;

class BingoCalls final : public RoundPart {
public:
    BingoCalls(const Ref<RoundContext>& round, Ref<Daubing> daubs, Ref<HiddenItems> items)
        : RoundPart(round), _daubs(std::move(daubs)), _items(std::move(items)) {}
    void Listen() override;
    void Update();
    void ClearCalls() {
        _unconfirmedCalls.clear();
        _celebrations.clear();
        _jackpotEnd = {};
    }
    bool IsCelebrating() const; // whether one of the player's bingos or jackpots is or will be celebrated

private:
    void OnLocalPlayerCalledZidor(const LocalPlayerCalledZidorEvent& call);
    Task<> ShowZidor(LocalPlayerCalledZidorEvent call);
    Task<> EndIfAllCardsAreLocked(Ref<ZidorSim> sim);
    void ReportUnconfirmedCalls();
    void Celebrate(TimeSpan duration);
    void OnPlayerCalledZidor(const Vintrel::Sim::ZidorSim::PlayerCalledZidorEvent& call);
    Task<> ShowOpponent(Vintrel::Sim::ZidorSim::PlayerCalledZidorEvent call);
    void OnOpponentCalledZidor(const OpponentZidorCallParam& call);
    void OnPlayersUpdated(const Vintrel::Sim::ZidorSim::PlayersUpdatedEvent& players);
    void OnLocalPlayerCalledJackpot(const LocalPlayerCalledJackpotEvent& call);
    Task<> ShowJackpot(LocalPlayerCalledJackpotEvent call);
    void OnShowJackpotTaptip(const Value& params);
    void UpdateBingosRemaining(int32_t remaining, int32_t total);
    void PlayZidorCountdownSound(int32_t remaining);
    void CheckToShowRateUsPopup(const std::string& reason);

    struct UnconfirmedCall {
        int32_t cardIndex;
        ProtoRef<ProtoZidorPattern> pattern;
        TimeSpan time;
    };
    const Ref<Daubing> _daubs;
    const Ref<HiddenItems> _items;
    std::vector<UnconfirmedCall> _unconfirmedCalls; // reported by the player's simulation or the room, but not by both
    std::vector<Task<>> _celebrations;              // waits for daubs, and banners; in game time
    TimeSpan _jackpotEnd;
};

} // namespace Brackwen::Client
