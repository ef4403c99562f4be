#pragma once
// The functions that the server's shared library exports, with the number of their string parameters. Each function
// calls the method of ServerHost with the same name.
//
//     #define DECLARE(NAME, COUNT) …
//     QZ_SERVER_ENTRY_POINTS(DECLARE)

#define QZ_SERVER_ENTRY_POINTS(ENTRY)                                                                                  \
    ENTRY(Init, 2)                                                                                                     \
    ENTRY(CreateNewPlayerSaveData, 3)                                                                                  \
    ENTRY(StartSession, 4)                                                                                             \
    ENTRY(UpdateSessionData, 2)                                                                                        \
    ENTRY(RunSimCommands, 3)                                                                                           \
    ENTRY(UtcNowTicks, 0)                                                                                              \
    ENTRY(NoOp, 2)                                                                                                     \
    ENTRY(SetQZID, 2)                                                                                                  \
    ENTRY(RunSimCommandsNoOp, 3)                                                                                       \
    ENTRY(CleanGameState, 2)                                                                                           \
    ENTRY(DuplicateSimulation, 2)                                                                                      \
    ENTRY(GetConflictData, 1)                                                                                          \
    ENTRY(GetSimStandardFields, 1)                                                                                     \
    ENTRY(SerializationStressTest, 1)                                                                                  \
    ENTRY(SerializationStressTestFromFile, 1)                                                                          \
    ENTRY(ExecuteSharedStateOperation, 3)                                                                              \
    ENTRY(DecodeSharedValueKeys, 2)                                                                                    \
    ENTRY(OnStaticDataChanged, 2)                                                                                      \
    ENTRY(HasDataFor, 2)                                                                                               \
    ENTRY(AddData, 4)                                                                                                  \
    ENTRY(RemoveDCC, 2)                                                                                                \
    ENTRY(RemoveSegmentTrackerDCC, 1)                                                                                  \
    ENTRY(ZidorPassSharedCalculation, 2)                                                                               \
    ENTRY(GetGeneralAdminDataDefinition, 0)                                                                            \
    ENTRY(ProcessGeneralAdminDataInteraction, 1)                                                                       \
    ENTRY(GetPlayerAdminDataFetch, 1)                                                                                  \
    ENTRY(GetPlayerAdminDataDefinition, 1)                                                                             \
    ENTRY(GetPlayerAdminDataDefinitionVer2, 2)                                                                         \
    ENTRY(ProcessPlayerAdminDataInteraction, 3)                                                                        \
    ENTRY(ProcessPlayerAdminDataInteractionVer2, 4)                                                                    \
    ENTRY(GetSegmentationData, 0)                                                                                      \
    ENTRY(ValidateSegmentationTree, 1)                                                                                 \
    ENTRY(GetBackendServicesConfig, 0)                                                                                 \
    ENTRY(GetScheduledValueData, 0)                                                                                    \
    ENTRY(GetOfferData, 0)                                                                                             \
    ENTRY(GetPlayerAttributesData, 1)                                                                                  \
    ENTRY(GetErasePlayerFetch, 1)                                                                                      \
    ENTRY(ErasePlayer, 1)

// These functions are exported, but only return the error "Not implemented yet".
#define QZ_SERVER_UNUSED_ENTRY_POINTS(ENTRY)                                                                           \
    ENTRY(CreateRandomPlayerSaveData, 4)                                                                               \
    ENTRY(DecodeSharedStateOperation, 3)                                                                               \
    ENTRY(GetPvPConfiguration, 0)                                                                                      \
    ENTRY(GetPvPLeaguesData, 0)                                                                                        \
    ENTRY(GetUpdatedPvpState, 1)                                                                                       \
    ENTRY(GetCurrentPvPLeaderboardName, 1)                                                                             \
    ENTRY(GetCurrentPvPLeaderboardNameForUser, 2)                                                                      \
    ENTRY(SetTargetedPvPMatch, 2)                                                                                      \
    ENTRY(SetPvPMatches, 2)
