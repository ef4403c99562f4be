#include "screens/ui/messages/GenericMessageBox.h"

#include "engine/ui/DescribeComponent.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/messages/MessageBoxDataProviders.h"

#include <algorithm>

namespace Brackwen::Client {

QZ_COMPONENT(GenericMessageBox, BrackwenStackedPanel)

void GenericMessageBox::PressButton(size_t index) {
    const Ref<GenericMessageBox> during = RefTo(this);
    const auto data = GetDataProvider<GenericMessageBoxDataProvider>();
    if (!data || index >= data->Options().size()) return;
    const GenericMessageBoxOption option = data->Options()[index];
    if (_audio) _audio->PostEvent(option.ButtonClickEvent);
    if (option.ButtonCallback) option.ButtonCallback();
    if (!AreActionsComplete()) Close(option.ButtonTransition); // the callback may have closed it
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
    const auto options = data ? data->Options() : std::vector<GenericMessageBoxOption>();
    const auto answer = std::ranges::find(options, true, &GenericMessageBoxOption::AnswersBack);
    if (answer == options.end()) return CloseWithoutAction();
    PressButton(static_cast<size_t>(answer - options.begin()));
}

} // namespace Brackwen::Client
