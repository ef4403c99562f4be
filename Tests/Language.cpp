// Part of every layer's test program: the tests read what players see as an English device shows it, and run on
// machines of any language.
#include <cstdlib>

[[maybe_unused]] static const int sIsEnglish = ::setenv("LC_ALL", "C", 1);
