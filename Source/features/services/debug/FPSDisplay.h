#pragma once
// Shows testers how long frames take, and how much memory the game uses.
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
    float _deltaTime = 0; // seconds, smoothed
    int64_t _used = 0;    // megabytes, in the last frame
    int32_t _gcCount = 0; // frames in which the used memory has shrunk
};

} // namespace Brackwen::Client
