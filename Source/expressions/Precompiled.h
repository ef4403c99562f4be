#pragma once
// Heavy headers that most files in this layer and the layers above use.
#include "expressions/CompiledExpression.h"
#include "expressions/members/InspectionTableRegistry.h"
#include "serialization/Precompiled.h"
