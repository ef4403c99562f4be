#pragma once
// All that a data provider is written with: see DataProvider.h for how.
#include "client/binding/models/ActionHandlingModels.h"
#include "client/binding/models/ArrayModel.h"
#include "client/binding/models/AssetModels.h"
#include "client/binding/models/BoundedNumberModel.h"
#include "client/binding/models/ColorModel.h"
#include "client/binding/models/DictionaryModel.h"
#include "client/binding/models/EffectModels.h"
#include "client/binding/models/InputModels.h"
#include "client/binding/models/PrimitiveModel.h"
#include "client/binding/models/ResourceModels.h"
#include "client/binding/models/TimeModels.h"
#include "client/binding/models/ValueModels.h"
