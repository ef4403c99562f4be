#pragma once
// Heavy headers that most files in this layer and the layers above use.
#include "engine/frame/World.h"
#include "engine/scene/SceneObject.h"
#include "game/Precompiled.h"
