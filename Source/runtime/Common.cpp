#include "runtime/Common.h"

#define QZ_INSTANTIATE(...) template __VA_ARGS__;
QZ_COMMON_INSTANCES(QZ_INSTANTIATE)
