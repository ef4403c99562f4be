#pragma once
// Defines when the client checks for a new content patch: at regular intervals on a screen, when a scene is entered, or
// after certain actions of the player.
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

class ProtoDCCTriggerPoints : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoDCCTriggerPoints>& type);
    // Initializes the trigger point for the loading screen, where no content is available yet.
    void InitForLoading();

    std::string screen;
    int32_t interval = 0;
    std::string scene;
    std::vector<std::string> actionNames;
    std::string pointType; // the name of the trigger point's class
};

} // namespace Brackwen::Sim::Proto
