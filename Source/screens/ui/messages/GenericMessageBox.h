#pragma once
// The dialog for a title, a message and up to three buttons. BrackwenStackPanelManager opens it, and hands it the
// actions of its buttons: all boxes share their names, and only the topmost may answer.
#include "screens/ui/messages/MessageBoxIntents.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

class GenericMessageBox final : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<GenericMessageBox>& type);

    void PressButton(size_t index); // nothing if it has no such button, or is closing
    void Close(GenericMessageBoxOption::Transition transition);
    void OnBackButtonPressed() override;
};

} // namespace Brackwen::Client
