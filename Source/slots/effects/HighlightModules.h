#pragma once
// Light effects that frame an area. Their parts are computed from the size of the area.
//
//     {"type": "SquareHighlightSparkleModule", "width": 130, "height": 130}
//     {"type": "GridHighlightModule", "width": 660, "height": 430, "selectGridType": "Highlight"}
#include "engine/ui/Image.h"
#include "slots/effects/LightFrame.h"
#include "slots/effects/SortingLayer.h"

namespace ZodaDerira2 {

class AHighlightModule : public LightFrame {
public:
    static void Describe(DescriptionOf<AHighlightModule>& type);

protected:
    void Build() override { StartRoutine(AddLightsAfterDelay()); }
    virtual void AddLights() = 0;

    // Adds sparks along all four sides. Most sparks fly outwards, and larger ones are faster. All of them start at the
    // edge if `out` is 1, and in the middle if it is 0.
    std::vector<Particles*> AddSparksOnSides(float speed, float rate, float out);

    float activationDelay = 0;

private:
    Routine AddLightsAfterDelay();
};

// A frame whose sides flash once. Sparks fly off while it is active.
class SquareHighlightSparkleModule final : public AHighlightModule {
public:
    static void Describe(DescriptionOf<SquareHighlightSparkleModule>& type);

protected:
    void AddLights() override;
};

enum class ChosenGridType : int32_t { Burst, Highlight }; // a single flash, or continuous flashing
void Describe(DescriptionOf<ChosenGridType>& type);

// A rectangle that flashes as a whole and gives off sparks.
class GridHighlightModule final : public AHighlightModule {
public:
    static void Describe(DescriptionOf<GridHighlightModule>& type);
    GridHighlightModule() {
        sparkleColor.a = 0.5f;
        activationDelay = 0.01f;
    }

protected:
    void AddLights() override;

private:
    Routine Flash(Handle<Image> flash) const;

    ChosenGridType selectGridType = ChosenGridType::Burst;
    std::string flashSprite; // picture of the flash; if empty, a box with soft edges
    Color flashColor{1, 1, 1, 0.5f};
    SortingLayer selectSparkleSortingLayer = SortingLayer::Default, selectFlashSortingLayer = SortingLayer::Default;
    int32_t sparkleOrderInLayer = 0, flashOrderInLayer = 0;
};

} // namespace ZodaDerira2
