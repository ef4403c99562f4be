#include "slots/bonus/jackpots/ProgressiveDisplays.h"

#include "runtime/types/Describe.h"

namespace ZodaDerira2 {

QZ_RECORD(ProgressivePoolToLevel, Level, PoolId)
QZ_RECORD(NTierProgressiveGameDisplay, ServerGameId, ProgressiveId)
QZ_RECORD(NTierProgressivesDisplay, ProgressiveGames)
QZ_RECORD(ChargeTierDisplay, ChargeTier, BetAnimation, WinContainerPath)
QZ_RECORD(AudioClipFile, Level, AudioFile)
QZ_RECORD(ProgressivesDisplay, BetAnimationNames, PoolToLevel, ChargeTiersToDisplay, AudioClipFiles, ProgressiveType)
QZ_RECORD(ClassicProgressiveGameDisplay, ServerGameId, ProgressiveId, ProgressiveType)
QZ_RECORD(ClassicProgressivesDisplay, ProgressiveGames)
QZ_RECORD(ColorAsset, r, g, b, a)
QZ_RECORD(ProgressiveAssets, ProgressiveContainerPath, ProgressiveFramePath, ProgressiveWinSoundPath,
          ProgressiveAnnouncementSoundPath, ProgressiveContainerOffset, SpinButtonEffectPath, SpinButtonColor)
QZ_RECORD(LevelDisplay, Level, BetAnimation, WinContainerPath)
QZ_RECORD(ProgressivesTypeDisplay, Assets, LevelsToDisplay)

} // namespace ZodaDerira2
