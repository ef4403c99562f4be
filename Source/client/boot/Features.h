#pragma once
// Lists all features of the client. Each feature is defined by a function in its own folder, such as StoreFeature:
//
//     Feature StoreFeature() { return {.Components = {…}, .Install = [](Container& services) { … }}; }
#include "screens/Feature.h"

#define QZ_FEATURES(DO)                                                                                                \
    DO(Binding)                                                                                                        \
    DO(UI)                                                                                                             \
    DO(Audio)                                                                                                          \
    DO(Loading)                                                                                                        \
    DO(Dialogs)                                                                                                        \
    DO(Account)                                                                                                        \
    DO(Ads)                                                                                                            \
    DO(City)                                                                                                           \
    DO(ClubBingo)                                                                                                      \
    DO(Debug)                                                                                                          \
    DO(Engagement)                                                                                                     \
    DO(Events)                                                                                                         \
    DO(Clubs)                                                                                                          \
    DO(HUD)                                                                                                            \
    DO(Links)                                                                                                          \
    DO(Lobby)                                                                                                          \
    DO(Loyalty)                                                                                                        \
    DO(Minigames)                                                                                                      \
    DO(News)                                                                                                           \
    DO(Offers)                                                                                                         \
    DO(Pass)                                                                                                           \
    DO(Prebingo)                                                                                                       \
    DO(Quests)                                                                                                         \
    DO(Rewards)                                                                                                        \
    DO(Room)                                                                                                           \
    DO(Sdk)                                                                                                            \
    DO(Settings)                                                                                                       \
    DO(Stickers)                                                                                                       \
    DO(Store)                                                                                                          \
    DO(Telemetry)                                                                                                      \
    DO(Tutorial)

namespace Brackwen::Client {

#define QZ_DECLARE_FEATURE(NAME) Feature NAME##Feature();
QZ_FEATURES(QZ_DECLARE_FEATURE)
#undef QZ_DECLARE_FEATURE

void RegisterFeatureTypes(); // called once, during startup
void InstallFeatures(Container& services);
void StartFeatures(Container& services, ClientSystems& systems);

} // namespace Brackwen::Client
