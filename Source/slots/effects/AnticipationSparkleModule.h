#pragma once
// Frames a reel while the player waits for its result. Sparks run along the sides for two seconds. Others fly off
// (AnticipationWin) or fall down (AnticipationLose).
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
    std::string secondarySparkleTexture; // for the sparks at the top and bottom; if empty, sparkleTexture is used
    float offsetDelay = 2;               // seconds until the lines flash
};

} // namespace ZodaDerira2
