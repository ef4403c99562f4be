#include "slots/game/IZodaDerira2BILogger.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(BIGameBonusType, Wheel, Picker, Quorrix, Other)

} // namespace ZodaDerira2
