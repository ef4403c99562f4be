#pragma once
// Displays the frame time and the memory usage of the game for testers.
//
//     {"type": "FPSDisplay", "_label": "Text:Label"}
#include "content/Names.h"
#include "engine/ui/Label.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class FPSDisplay final : public Component {
public:
    static void Describe(DescriptionOf<FPSDisplay>& type);
    Handle<Label> _label;

    void Update() override;

private:
    float _deltaTime = 0; // smoothed frame time, in seconds
    int64_t _used = 0;    // memory usage in the last frame, in megabytes
    int32_t _gcCount = 0; // number of frames in which the memory usage decreased
};

} // namespace Brackwen::Client
