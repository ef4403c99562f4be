#pragma once
// The types of telemetry events. Content and configuration refer to them by these names.
#include <cstdint>

namespace Qz {
template<class T> class DescriptionOf;
}

#define QZ_TELEMETRY_TYPES(DO)                                                                                         \
    DO(EconomySnapshot)                                                                                                \
    DO(EconomySnapshotQz)                                                                                              \
    DO(ItemSnapshot)                                                                                                   \
    DO(CasinoSnapshot)                                                                                                 \
    DO(SessionStart)                                                                                                   \
    DO(ItemDelta)                                                                                                      \
    DO(GameplayLevelTurn)                                                                                              \
    DO(LevelUp)                                                                                                        \
    DO(ClubAction)                                                                                                     \
    DO(Social)                                                                                                         \
    DO(QuestAction)                                                                                                    \
    DO(ScreenInteraction)                                                                                              \
    DO(ScreenTransition)                                                                                               \
    DO(FTUE)                                                                                                           \
    DO(Feedback)                                                                                                       \
    DO(NotificationSent)                                                                                               \
    DO(Performance)                                                                                                    \
    DO(Exception)                                                                                                      \
    DO(Chat)                                                                                                           \
    DO(IAPStart)                                                                                                       \
    DO(IAPEnd)                                                                                                         \
    DO(TessorinStart)                                                                                                  \
    DO(TessorinEnd)                                                                                                    \
    DO(LoadTimes)                                                                                                      \
    DO(ClientEvents)                                                                                                   \
    DO(PlayerInformation)                                                                                              \
    DO(ZidorGameCardSelection)                                                                                         \
    DO(ZidorGamePowerupSelection)                                                                                      \
    DO(PowerupRollReinforcement)                                                                                       \
    DO(ZidorGameStart)                                                                                                 \
    DO(ZidorGameEnd)                                                                                                   \
    DO(Jackpot)                                                                                                        \
    DO(LostConnection)                                                                                                 \
    DO(StoreOrOfferImpression)                                                                                         \
    DO(ReviewPrompt)                                                                                                   \
    DO(CasinoRankChanged)                                                                                              \
    DO(ExcessLootGranted)                                                                                              \
    DO(TessorinAnalyticsEvent)                                                                                         \
    DO(AgeConfirmed)                                                                                                   \
    DO(AdMonetizationReward)                                                                                           \
    DO(RatePopupAppear)                                                                                                \
    DO(RatePopupClick)                                                                                                 \
    DO(RateFormAppear)                                                                                                 \
    DO(RateFormSent)                                                                                                   \
    DO(RateFormClosed)                                                                                                 \
    DO(DeleteAccountPopup)                                                                                             \
    DO(DeleteAccount)                                                                                                  \
    DO(TrackPassStatus)                                                                                                \
    DO(ClaimablePassReward)                                                                                            \
    DO(ClaimedPassReward)                                                                                              \
    DO(PassRoundEnd)                                                                                                   \
    DO(ClickToOpenPassPopup)                                                                                           \
    DO(ImpressionPassPopup)                                                                                            \
    DO(DebugLog)                                                                                                       \
    DO(UI_Popup)                                                                                                       \
    DO(LoginDiagnostics)                                                                                               \
    DO(ImpressionTacticalOfferPopup)                                                                                   \
    DO(ClickInTacticalOfferPopup)                                                                                      \
    DO(CollectRollingOfferItem)                                                                                        \
    DO(BonusGame)                                                                                                      \
    DO(DownloadAsset)                                                                                                  \
    DO(StartupTiming)                                                                                                  \
    DO(SystemInfo)                                                                                                     \
    DO(LoginTimingStart)                                                                                               \
    DO(LoginTimingEnd)                                                                                                 \
    DO(ClientConfigLoginTimingEnd)                                                                                     \
    DO(FetchProtodataLoginTimingEnd)                                                                                   \
    DO(DownloadOTALoginTimingEnd)                                                                                      \
    DO(DecompressLoginTimingEnd)                                                                                       \
    DO(AdjustDailyRetentionMirror)                                                                                     \
    DO(ClientSession)                                                                                                  \
    DO(StartupTimeoutWarning)

namespace Qz::DeferredSim {

#define QZ_TELEMETRY_TYPE(NAME) NAME,
enum class TelemetryType : int32_t { QZ_TELEMETRY_TYPES(QZ_TELEMETRY_TYPE) };
#undef QZ_TELEMETRY_TYPE

void Describe(DescriptionOf<TelemetryType>& type);

} // namespace Qz::DeferredSim
