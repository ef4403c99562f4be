#pragma once
// Completes the stages of a configuration with the strategies, sounds and sequences that they take from other stages.
//
//     CompleteStages(game.Configuration);
//     { "Free":  {"InheritStages": ["Base"],                          // adds the strategies of Base that Free lacks
//                 "States": {"Spin": {"EnterSequence": ["run Base"]}}} }    // what Base does when its state Spin begins
//
// "run Base Intro" stands for the sequence Intro of Base's ExternalSequences, if there is one. The lines of that
// sequence are inserted below the run line, and their number is appended to the run line. A run line without a sequence
// isn't changed. When sequences are played, they skip all run lines.
#include "slots/config/GameConfiguration.h"

namespace ZodaDerira2 {

void CompleteStages(GameConfiguration& configuration);

} // namespace ZodaDerira2
