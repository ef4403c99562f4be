#pragma once
// Lets the device's back button press the button on the same object, such as the close button of a page in a dialog. If
// there are several such buttons, Back presses the newest one that isn't covered, so the page closes before the dialog
// does.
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
