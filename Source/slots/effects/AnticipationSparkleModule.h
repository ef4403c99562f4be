#pragma once
// Frames a reel whose result the player is waiting for: sparks run along its sides, and then either fly off or fall
// down.
//
//     {"type": "AnticipationSparkleModule", "anticipationOutcome": "AnticipationLose", "width": 200, "height": 600}
#include "slots/effects/LightFrame.h"

namespace ZodaDerira2 {

enum class ChosenOutcome : int32_t { AnticipationWin, AnticipationLose };
void Describe(DescriptionOf<ChosenOutcome>& type);

class AnticipationSparkleModule final : public LightFrame {
public:
    static void Describe(DescriptionOf<AnticipationSparkleModule>& type);

protected:
    void Build() override;

private:
    void AddStreams(float size);

    ChosenOutcome anticipationOutcome = ChosenOutcome::AnticipationWin;
    std::string secondarySparkleTexture; // for sparks flying off at the top and bottom; empty: sparkleTexture
    float offsetDelay = 2;               // seconds until the lines flash
};

} // namespace ZodaDerira2
