#pragma once
// Heavy headers that most files in this layer and the layers above use.
#include "core/Precompiled.h"
#include "core/config/QzConfig.h"
#include "core/localization/LocalizedString.h"
#include "core/numbers/FixedPointNumber.h"
#include "serialization/Markup.h"
#include "serialization/SerializationUtil.h"
#include "serialization/binary/Reader.h"
#include "serialization/binary/Writer.h"
#include "serialization/versions/TypeRegistry.h"
