#include "runtime/Common.h"

#define QZ_HERE(...) template __VA_ARGS__;
QZ_COMMON_INSTANCES(QZ_HERE)
