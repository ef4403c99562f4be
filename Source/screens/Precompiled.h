#pragma once
// Heavy headers that most files of this layer and of those above use.
#include "engine/frame/World.h"
#include "engine/scene/SceneObject.h"
#include "game/Precompiled.h"
