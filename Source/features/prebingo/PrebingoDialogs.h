#pragma once
// Opens the dialogs that can be reached from the screens before a round.
#include "features/prebingo/PrebingoServices.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "session/MetaSessionProvider.h"
#include "session/Scoreboards.h"

namespace Brackwen::Client {

class PrebingoDialogs final : public Object, public IPrebingoDialogs {
public:
    static void Describe(DescriptionOf<PrebingoDialogs>& type);

    void ShowScoreboard(const Ref<ScoreboardIntent>& intent) override;
    void ShowPaytable(const Ref<PayTableIntent>& intent) override;
    void ShowPowerupRolls(const std::string& panelId, const Ref<PowerupRollIntent>& intent) override;
    void ClosePowerupRolls() override;
    bool IsBlockingChoice() const override;

private:
    WeakRef<BrackwenStackPanelManager> _panels; // weak: the manager owns the screens, and the screens own this object
    int32_t _powerupRollPanel = BrackwenStackPanelManager::cNotOpened;
    std::vector<Ref<PowerupRollIntent>> _rollIntents; // the latest for each choice of cards; the dialog may be closed
};

} // namespace Brackwen::Client
