#pragma once

namespace Brackwen::Sim::Proto {

// Registers the types of this folder and the layers below by name. Every program that loads or compiles content must
// call RegisterContentTypes() during startup, and then register its own content classes. Their collection types needn't
// be registered.
void RegisterContentTypes();

} // namespace Brackwen::Sim::Proto
