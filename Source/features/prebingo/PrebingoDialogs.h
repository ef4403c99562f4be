#pragma once
// Opens the dialogs that the screens before a round lead to.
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
    WeakRef<BrackwenStackPanelManager> _panels; // it holds the screens, and they hold this
    int32_t _powerupRolls = BrackwenStackPanelManager::cNotOpened;
    std::vector<Ref<PowerupRollIntent>> _rolls; // the intents of the powerup dialogs; a roll may outlive its dialog
};

} // namespace Brackwen::Client
