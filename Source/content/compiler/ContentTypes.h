#pragma once

namespace Brackwen::Sim::Proto {

// Registers the types of this folder and the layers below by name. Every program that loads or compiles content must
// call it when it starts, and then register its content classes. Their collection types needn't be registered.
void RegisterContentTypes();

} // namespace Brackwen::Sim::Proto
