#pragma once
// Gives the stages of a configuration what they take from others.
//
//     CompleteStages(game.Configuration);
//     { "Free":  {"InheritStages": ["Base"],                          // the strategies of Base that it hasn't itself
//                 "States": {"Spin": {"EnterSequence": ["run Base"]}}} }    // what Base does when its state Spin begins
//
// "run Base Intro" stands for the sequence Intro of Base's ExternalSequences, if there is one. A run line stays, with
// the number of lines that now follow it; one that leads nowhere stays as it was. Sequences skip both.
#include "slots/config/GameConfiguration.h"

namespace ZodaDerira2 {

void CompleteStages(GameConfiguration& configuration);

} // namespace ZodaDerira2
