#pragma once
// Heavy headers that most files of this layer and of those above use.
#include "expressions/CompiledExpression.h"
#include "expressions/members/InspectionTableRegistry.h"
#include "serialization/Precompiled.h"
