#pragma once
// The device's back button presses the button on the same object, for example the cross of a page on a dialog. If there
// are several such buttons, it presses the newest one that nothing covers, so the page closes before the dialog does.
//
//     {"type": "Button"}, {"type": "ButtonControl", "ActionName": "close_details"}, {"type": "PressedByBack"}
#include "screens/EngineNames.h"
#include "screens/binding/IDataProvidingService.h"

namespace Brackwen::Client {

class PressedByBack final : public Component, public IBackHandler {
public:
    static void Describe(DescriptionOf<PressedByBack>& type);

    void Enabled() override;
    void Disabled() override;
    void OnBackButtonPressed() override;
    bool IsCovered() const override;

private:
    std::string _key;
    Ref<IDataProvidingService> _dataProvidingService;
};

} // namespace Brackwen::Client
