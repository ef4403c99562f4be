#pragma once
// Heavy headers that most files of this layer and of those above use.
#include "content/Names.h"
#include "content/ProtoDescription.h"
#include "core/events/Publish.h"
#include "core/events/Subscriber.h"
#include "expressions/Precompiled.h"
