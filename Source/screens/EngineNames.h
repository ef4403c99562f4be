#pragma once
// Lets the client's screens use the engine's names unqualified: SceneObject, Component, Handle, Image.
#include "content/Names.h"
#include "engine/frame/World.h"

namespace Brackwen::Client {

using namespace Engine;
using Engine::Ease; // the type, not the namespace Core::Math::Ease

} // namespace Brackwen::Client
