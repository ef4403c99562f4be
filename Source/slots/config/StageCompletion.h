#pragma once
// Adds to the stages of a configuration what they take from other stages.
//
//     CompleteStages(game.Configuration);
//     { "Free":  {"InheritStages": ["Base"],                          // the strategies of Base that it doesn't have
//                 "States": {"Spin": {"EnterSequence": ["run Base"]}}} }    // what Base does when its state Spin begins
//
// "run Base Intro" stands for the sequence Intro of Base's ExternalSequences, if there is one. The run line stays, ends
// with the number of lines that it stands for, and is followed by them. One that leads nowhere isn't changed. Sequences
// skip both.
#include "slots/config/GameConfiguration.h"

namespace ZodaDerira2 {

void CompleteStages(GameConfiguration& configuration);

} // namespace ZodaDerira2
