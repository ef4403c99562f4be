#pragma once

namespace Brackwen::Sim::Proto {

// Makes the types of this folder known by name. Every program that loads or compiles content calls it at its start,
// after RegisterExpressionTypes(), and so for each list of content classes. Their collections needn't be listed.
void RegisterContentTypes();

} // namespace Brackwen::Sim::Proto
