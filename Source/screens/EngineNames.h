#pragma once
// The client's screens use the engine's names as they are: SceneObject, Component, Handle, Image.
#include "content/Names.h"
#include "engine/frame/World.h"

namespace Brackwen::Client {

using namespace Engine;
using Engine::Ease; // not the class of which it is a part

} // namespace Brackwen::Client
