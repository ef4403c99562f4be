#pragma once
// Heavy headers that most files of this layer and of those above use. They are parsed once per layer instead of once
// per file. Files still include what they use, since not every build folder precompiles these headers.
#include "runtime/Common.h"
#include "runtime/collections/HashSet.h"
#include "runtime/json/JsonValue.h"
#include "runtime/numbers/Checked.h"
#include "runtime/text/Format.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Array.h"
#include "runtime/types/Delegate.h"
#include "runtime/types/Describe.h"

#include <cmath>
#include <deque>
#include <filesystem>
#include <map>
#include <set>
#include <unordered_map>
#include <unordered_set>
