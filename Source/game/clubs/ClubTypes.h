#pragma once
// Registers the types and commands of clubs, and the views and operations of the documents that clubs share with the
// backend.
#include "content/IProtoResolver.h"
#include "content/Names.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Sim {

class SharedOperationHandlerRegistry;
class SharedValueViewResolver;

void RegisterClubTypes();
void RegisterClubViews(SharedValueViewResolver& views, const Ref<IProtoResolver>& content);
// The clock must outlive the registry.
void RegisterClubOperations(SharedOperationHandlerRegistry& operations, const IClock& clock);

} // namespace Brackwen::Sim
