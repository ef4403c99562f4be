#pragma once
// A seasonal decoration of the city, such as snow, that is shown on the same days each year. From and Until are the
// first and last day (month and day) in the player's time zone. The period may span New Year.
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

    void Enabled() override; // called each time the player enters the city

private:
    Ref<IClock> _clock;
};

} // namespace Brackwen::Client
