#pragma once

namespace Brackwen::Client {

// So that templates find binders, controls and lists by name; once, at start.
void RegisterBinderTypes();

} // namespace Brackwen::Client
