#include "screens/ui/widgets/PressedByBack.h"

#include "core/injection/Container.h"
#include "engine/ui/Selectable.h"
#include "runtime/text/Format.h"

namespace Brackwen::Client {

void PressedByBack::Describe(DescriptionOf<PressedByBack>& type) {
    type.Base<Component>().Implements<IBackHandler>();
    type.Constructor<>();
    type.InjectsIfThere(&PressedByBack::_dataProvidingService);
}

void PressedByBack::Enabled() {
    if (!_dataProvidingService) return;
    for (int number = 1; _key.empty(); ++number) { // finds a free key: buttons may have the same name
        const std::string key = Format("{0} (button) {1}", Owner().Name, number);
        if (!_dataProvidingService->GetActiveBackHandlers().Find(key)) _key = key;
    }
    _dataProvidingService->AddActiveBackHandler(_key, RefTo(this));
}

void PressedByBack::Disabled() {
    if (const std::string key = std::exchange(_key, {}); !key.empty())
        _dataProvidingService->RemoveActiveBackHandler(key);
}

void PressedByBack::OnBackButtonPressed() {
    if (auto* button = Owner().Get<Engine::Button>()) button->OnSubmit();
}

bool PressedByBack::IsCovered() const {
    const auto* button = Owner().Get<Engine::Button>();
    return button && button->IsCovered();
}

} // namespace Brackwen::Client
