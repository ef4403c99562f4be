#pragma once
// The lobby's clubs. Members see their club's chat and games, and its league on the page "league", or the chat alone on
// the page "chat"; other players can look for a club. The page "join" shows the club that the player looked at last.
//
// The pages get their data from a service (IClubs in LobbyServices.h); without it nobody gets in.
#include "features/lobby/LobbyServices.h"
#include "features/lobby/PanelSubstate.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Client {

class GuildsSubstate final : public PanelSubstate {
public:
    explicit GuildsSubstate(const Ref<Container>& services);

    void Init();
    bool CanEnter() const;
    void EnterSubstate(const std::string& page);
    void LeaveSubstate();
    void Cleanup();

private:
    Task<> Open(std::string page);
    void ShowHome() const;
    void StartChat() const; // opens the chat of the player's club, if there is one
    bool IsClubBingoLocked() const;
    Ref<MetaSimulation> Player() const;
    void Trigger(const char* action) const { _ui->UIActionRegistry->TryTriggerAction(action); }

    const Ref<IClubs> _clubs; // may be null
    int32_t _visits = 0;      // changes when the player comes and goes
};

} // namespace Brackwen::Client
