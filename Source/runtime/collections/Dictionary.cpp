#include "runtime/collections/Dictionary.h"

#include "runtime/types/AlikeFunctions.h"

namespace Qz {

template struct StorageOf<Dictionary<std::string, std::string>>;
template struct Detail::AlikeFunctions<Dictionary<std::string, Ref<Object>>>;
template struct Detail::AlikeFunctions<Dictionary<int32_t, Ref<Object>>>;

} // namespace Qz
