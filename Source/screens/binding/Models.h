#pragma once
// Includes all headers that a data provider needs. DataProvider.h explains how to write one.
#include "screens/binding/models/ActionHandlingModels.h"
#include "screens/binding/models/ArrayModel.h"
#include "screens/binding/models/AssetModels.h"
#include "screens/binding/models/BoundedNumberModel.h"
#include "screens/binding/models/ColorModel.h"
#include "screens/binding/models/DictionaryModel.h"
#include "screens/binding/models/EffectModels.h"
#include "screens/binding/models/InputModels.h"
#include "screens/binding/models/PrimitiveModel.h"
#include "screens/binding/models/ResourceModels.h"
#include "screens/binding/models/TimeModels.h"
#include "screens/binding/models/ValueModels.h"
