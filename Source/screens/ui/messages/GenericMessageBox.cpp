#include "screens/ui/messages/GenericMessageBox.h"

#include "engine/ui/DescribeComponent.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/messages/MessageBoxDataProviders.h"

namespace Brackwen::Client {

QZ_COMPONENT(GenericMessageBox, BrackwenStackedPanel)

void GenericMessageBox::PressButton(size_t index) {
    const Ref<GenericMessageBox> keepAlive = RefTo(this);
    const auto data = GetDataProvider<GenericMessageBoxDataProvider>();
    if (!data || index >= data->Options().size() || AreActionsComplete()) return;
    const GenericMessageBoxOption option = data->Options()[index];
    if (_audio) _audio->PostEvent(option.ButtonClickEvent);
    if (option.ButtonCallback) option.ButtonCallback();
    if (!AreActionsComplete()) Close(option.ButtonTransition); // the callback may have closed the box
}

void GenericMessageBox::Close(GenericMessageBoxOption::Transition transition) {
    switch (transition) {
    case GenericMessageBoxOption::Transition::CloseWithoutAction: return CloseWithoutAction();
    case GenericMessageBoxOption::Transition::CloseWithoutAnyAction: return CloseWithoutAnyAction();
    case GenericMessageBoxOption::Transition::CloseWithDefaultAction: return CloseWithDefaultAction();
    }
}

void GenericMessageBox::OnBackButtonPressed() {
    const auto data = GetDataProvider<GenericMessageBoxDataProvider>();
    for (size_t button = 0; data && button < data->Options().size(); ++button)
        if (data->Options()[button].IsPressedByBack) return PressButton(button);
    CloseWithoutAction();
}

} // namespace Brackwen::Client
