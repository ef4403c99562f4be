// Sets the locale, so that tests see English text on every machine. Linked into every layer's test program.
#include <cstdlib>

[[maybe_unused]] static const int sIsEnglish = ::setenv("LC_ALL", "C", 1);
