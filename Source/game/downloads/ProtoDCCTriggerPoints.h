#pragma once
// A moment at which the client looks for a new content patch: every so often on a screen, when a scene is entered, or
// when the player does something.
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

class ProtoDCCTriggerPoints : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoDCCTriggerPoints>& type);
    // Sets up the trigger point for the start of the game, which exists without any content.
    void InitForLoading();

    std::string screen;
    int32_t interval = 0;
    std::string scene;
    std::vector<std::string> actionNames;
    std::string pointType; // the class of the trigger point
};

} // namespace Brackwen::Sim::Proto
