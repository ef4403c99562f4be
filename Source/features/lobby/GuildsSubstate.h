#pragma once
// The lobby's clubs. Who is in a club sees its chat and its games, and on the page "league" its league; others can look
// for a club. The page "join" is that of the club at which the player looked last.
//
// What the pages show is a service (IClubs in LobbyServices.h); without it nobody gets in.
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
    void LeaveSubstate() const;
    void Cleanup();

private:
    Task<> Open(std::string page);
    void ShowHome() const;
    void StartChat() const; // of the player's club, if he is in one
    bool IsClubBingoLocked() const;
    Ref<MetaSimulation> Player() const;
    void Trigger(const char* action) const { _ui->UIActionRegistry->TryTriggerAction(action); }

    const Ref<IClubs> _clubs; // may be missing
};

} // namespace Brackwen::Client
