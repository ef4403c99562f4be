#pragma once
// Something that is shown in the city on some days of each year, such as snow. From and Until are the first and the
// last day, as month and day in the player's time zone. They may span New Year.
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

    void Enabled() override; // each time the player comes to the city

private:
    Ref<IClock> _clock;
};

} // namespace Brackwen::Client
