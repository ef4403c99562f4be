#pragma once
// The lobby's club section. Members see their club's chat and games; other players can search for a club. The page
// "league" also shows members their club's league, and "chat" shows only the chat. The page "join" shows the club that
// the player viewed last.
//
// The pages get their data from a service (IClubs in LobbyServices.h). Without the service, the section can't be
// opened.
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
    void StartChat() const; // opens the club's chat if the player is a member of a club
    bool IsClubBingoLocked() const;
    Ref<MetaSimulation> Player() const;
    void Trigger(const char* action) const { _ui->UIActionRegistry->TryTriggerAction(action); }

    const Ref<IClubs> _clubs; // may be null
    int32_t _visits = 0;      // incremented whenever the player enters or leaves
};

} // namespace Brackwen::Client
