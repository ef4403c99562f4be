#pragma once
// The types of clubs by name, their commands, and what they share with the backend.
#include "content/IProtoResolver.h"
#include "content/Names.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Sim {

class SharedOperationHandlerRegistry;
class SharedValueViewResolver;

void RegisterClubTypes();
void RegisterClubViews(SharedValueViewResolver& views, const Ref<IProtoResolver>& content);
void RegisterClubOperations(SharedOperationHandlerRegistry& operations, const IClock& clock); // `clock` outlives them

} // namespace Brackwen::Sim
