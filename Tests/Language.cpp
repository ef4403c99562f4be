// Part of every layer's test program: makes the tests read what players see on an English device, whatever the language
// of the machine.
#include <cstdlib>

[[maybe_unused]] static const int sIsEnglish = ::setenv("LC_ALL", "C", 1);
