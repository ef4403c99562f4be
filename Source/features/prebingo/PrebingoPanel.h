#pragma once
// Base class of the two screens before a round, in which the player chooses a room and the number of cards. Closes the
// screen when the player presses the back button.
#include "content/IProtoResolver.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

// Returns whether another dialog covers these screens. In that case, the action "Close" is meant for the other dialog.
bool IsUnderAnotherDialog(const BrackwenStackPanelManager& panels);

class PrebingoPanel : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<PrebingoPanel>& type);

    void Show() override;
    void OnBackButtonPressed() override { Trigger("Close"); }

protected:
    virtual int32_t RoundelLayer() const = 0; // layer for the badges of live events
    virtual void Listen() = 0;                // subscribes to actions until the screen is hidden

    template<class T> void On(const char* action, T* self, auto handler) {
        _actions.On(_uiActionReg, action, self, handler);
    }
    void Trigger(const char* action, const Value& param = {}) const { _uiActionReg->TryTriggerAction(action, param); }

    bool ManuallyAddBackHandler() const override { return true; } // the back button still works while the screen closes
    void ReleaseAll() override;

    Ref<IProtoResolver> _protoResolver;
    WeakRef<BrackwenStackPanelManager> _panels;

private:
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
