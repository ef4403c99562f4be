#pragma once
// The base of the two screens on the way to a round: the choice of a room, and the choice of cards. It closes the
// screen when the player presses the back button.
#include "content/IProtoResolver.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

// Whether another dialog covers these two screens. The action "Close" is then meant for that dialog.
bool IsUnderAnotherDialog(const BrackwenStackPanelManager& panels);

class PrebingoPanel : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<PrebingoPanel>& type);

    void Show() override;
    void OnBackButtonPressed() override { Trigger("Close"); }

protected:
    virtual int32_t RoundelLayer() const = 0; // the layer of the live events' badges
    virtual void Listen() = 0;                // listens to named actions until it is hidden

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
