#pragma once
// Snow over the city, or whatever belongs to some days of each year. They are the player's own: month and day, and the
// last one counts. They may go on over New Year.
//
//     {"type": "SeasonalOverlay", "Shown": "City/Snow", "From": "12-10", "Until": "12-31"}
#include "runtime/time/Clock.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class SeasonalOverlay final : public Component {
public:
    static void Describe(DescriptionOf<SeasonalOverlay>& type);

    Handle<SceneObject> Shown;
    std::string From, Until;

    void Enabled() override; // each time that he comes to the city

private:
    Ref<IClock> _clock;
};

} // namespace Brackwen::Client
