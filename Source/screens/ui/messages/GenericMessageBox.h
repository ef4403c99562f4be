#pragma once
// A dialog with a title, a message and up to three buttons. The buttons of all message boxes trigger the same actions,
// so the BrackwenStackPanelManager passes these actions only to the topmost box.
#include "screens/ui/messages/MessageBoxIntents.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

class GenericMessageBox final : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<GenericMessageBox>& type);

    void PressButton(size_t index); // does nothing if there is no such button, or the box is closing
    void Close(GenericMessageBoxOption::Transition transition);
    void OnBackButtonPressed() override;
};

} // namespace Brackwen::Client
