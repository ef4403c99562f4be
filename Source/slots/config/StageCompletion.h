#pragma once
// Completes the stages of a configuration with the strategies, sounds and sequences that they use from other stages.
//
//     CompleteStages(game.Configuration);
//     { "Free":  {"InheritStages": ["Base"],                          // adds the strategies missing in Free
//                 "States": {"Spin": {"EnterSequence": ["run Base"]}}} }    // inserts the EnterSequence of Base's Spin
//
// "run Base Intro" inserts the sequence Intro of Base's ExternalSequences instead, if it exists. The inserted lines
// follow the run line, and their number is appended to the run line. Run lines without a matching sequence aren't
// changed. All run lines are skipped when a sequence is played.
#include "slots/config/GameConfiguration.h"

namespace ZodaDerira2 {

void CompleteStages(GameConfiguration& configuration);

} // namespace ZodaDerira2
