#pragma once
// The dialog for a title, a message and up to three buttons. BrackwenStackPanelManager opens it, and passes on the
// actions of its buttons: all boxes share their names, and only the topmost box may react.
#include "screens/ui/messages/MessageBoxIntents.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

class GenericMessageBox final : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<GenericMessageBox>& type);

    void PressButton(size_t index); // does nothing if there is no such button, or it is closing
    void Close(GenericMessageBoxOption::Transition transition);
    void OnBackButtonPressed() override;
};

} // namespace Brackwen::Client
