#pragma once
// The contents of the files that define which jackpots a machine shows, and how. The keys in the files match the names
// of the members.
//
//     std::optional<ProgressivesDisplay> display;
//     co_await LoadRecord(game, game.Name, "Config/goldProgressivesDisplay", display);
#include "engine/math/Vectors.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

struct ProgressivePoolToLevel {
    static void Describe(DescriptionOf<ProgressivePoolToLevel>& type);
    int32_t Level = 0;
    std::string PoolId;
};

// Structures for jackpots whose value also depends on the bet.
struct NTierProgressiveGameDisplay {
    static void Describe(DescriptionOf<NTierProgressiveGameDisplay>& type);
    std::string ServerGameId;
    std::optional<std::string> ProgressiveId;
};
struct NTierProgressivesDisplay { // "Config/NTierProgressivesDisplay" in the common bundle
    static void Describe(DescriptionOf<NTierProgressivesDisplay>& type);
    std::vector<NTierProgressiveGameDisplay> ProgressiveGames;
};
struct ChargeTierDisplay {
    static void Describe(DescriptionOf<ChargeTierDisplay>& type);
    int32_t ChargeTier = 0;
    std::string BetAnimation; // the event to send when the bet reaches this tier
    std::string WinContainerPath;
};
struct AudioClipFile {
    static void Describe(DescriptionOf<AudioClipFile>& type);
    int32_t Level = 0;
    std::string AudioFile;
};
struct ProgressivesDisplay { // "Config/<id>ProgressivesDisplay" in the machine's own bundle
    static void Describe(DescriptionOf<ProgressivesDisplay>& type);
    std::vector<std::string> BetAnimationNames; // events, one for each bet
    std::optional<std::vector<ProgressivePoolToLevel>> PoolToLevel;
    std::vector<ChargeTierDisplay> ChargeTiersToDisplay;
    std::vector<AudioClipFile> AudioClipFiles; // played when a level is won
    std::string ProgressiveType;
};

// Structures for jackpots that require a minimum bet.
struct ClassicProgressiveGameDisplay {
    static void Describe(DescriptionOf<ClassicProgressiveGameDisplay>& type);
    std::string ServerGameId, ProgressiveId, ProgressiveType;
};
struct ClassicProgressivesDisplay { // "ClassicProgressivesDisplay" in the common bundle's "Config"
    static void Describe(DescriptionOf<ClassicProgressivesDisplay>& type);
    std::vector<ClassicProgressiveGameDisplay> ProgressiveGames;
};
struct ColorAsset { // channels range from 0 to 255
    static void Describe(DescriptionOf<ColorAsset>& type);
    float r = 0, g = 0, b = 0, a = 0;
};
struct ProgressiveAssets {
    static void Describe(DescriptionOf<ProgressiveAssets>& type);
    std::string ProgressiveContainerPath, ProgressiveFramePath, ProgressiveWinSoundPath,
        ProgressiveAnnouncementSoundPath;
    std::optional<Vec3> ProgressiveContainerOffset;
    std::string SpinButtonEffectPath;
    ColorAsset SpinButtonColor;
};
struct LevelDisplay {
    static void Describe(DescriptionOf<LevelDisplay>& type);
    int32_t Level = 0;
    std::string BetAnimation; // a trigger of the panel's animator
    std::string WinContainerPath;
};
struct ProgressivesTypeDisplay { // "<type>ProgressivesType" in the common bundle's "Config"
    static void Describe(DescriptionOf<ProgressivesTypeDisplay>& type);
    ProgressiveAssets Assets;
    std::vector<LevelDisplay> LevelsToDisplay;
};

} // namespace ZodaDerira2
