// Part of every layer's test program: sets the locale, so that tests see English texts on every machine.
#include <cstdlib>

[[maybe_unused]] static const int sIsEnglish = ::setenv("LC_ALL", "C", 1);
