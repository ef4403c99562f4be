#include "runtime/types/Value.h"

namespace Qz {

#define QZ_HERE(TYPE) template struct StorageOf<TYPE>;
QZ_COMMON_STORAGE(QZ_HERE)

} // namespace Qz
