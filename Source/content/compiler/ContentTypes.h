#pragma once

namespace Brackwen::Sim::Proto {

// Makes the types of this folder and of the layers below known by name. Every program that loads or compiles content
// calls it at its start, and then registers its content classes. The collections of these needn't be listed.
void RegisterContentTypes();

} // namespace Brackwen::Sim::Proto
