#pragma once
// Heavy headers that most files in this layer and the layers above use.
#include "content/Names.h"
#include "content/ProtoDescription.h"
#include "core/events/Publish.h"
#include "core/events/Subscriber.h"
#include "expressions/Precompiled.h"
