#pragma once
// Spins the small drums that some symbols contain. A drum stops at the face that the reply specifies, such as "SEVEN3"
// for a seven with a multiplier of 3.
//
//     "Drums": {"Type": "SymbolSpinStrategy", "Strategies": {"SymbolSpinOutcomeProvider": "Multipliers"},
//               "MetaData": {"StripSymbolNames": ["SEVEN", "SEVEN2", "SEVEN3"], "LoopingSpinDownSoundName": "Drum"}}
//     "wait Drums WaitForSpinningSymbols"                // after the reels have stopped
//
// The symbol's look contains an object "Shape": a Mask with the size of one face. Its first child is a strip of all
// faces from top to bottom, followed by a copy of the first face. At position 0, the strip shows the first face.
#include "slots/sound/SoundEventData.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class IGetSymbolSpinOutcome {
public:
    virtual ~IGetSymbolSpinOutcome() = default;
    // Returns the face at which the drum at this position stops.
    virtual std::string GetSymbolSpinOutcome(const std::string& symbolName, int32_t reel, int32_t row) const = 0;
};

// Provides faces whose names consist of the symbol's name and its multiplier in the reply.
class SymbolMultiplierDataProvider final : public ASlotSymbolSubStrategy, public IGetSymbolSpinOutcome {
public:
    static void Describe(DescriptionOf<SymbolMultiplierDataProvider>& type);
    std::string GetSymbolSpinOutcome(const std::string& symbolName, int32_t reel, int32_t row) const override;
};

class SymbolSpinStrategy final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolSpinStrategy>& type);
    void ShowSymbolOverlay(SlotSymbolStrategy& symbol) override;
    void Destroyed() override;

private:
    struct Spin {
        Handle<SceneObject> strip;
        float end; // the strip's final position
        RoutineId routine;
    };
    std::optional<float> PlaceOf(const std::string& face) const; // the face's position on the strip, from 0 to 1
    Routine SpinSymbolToOutcome(Handle<SceneObject> strip, float place);
    Routine WaitForSpinningSymbols();
    void PlaySound(SoundEventHandler handler, const std::string& name) const;

    Handle<IGetSymbolSpinOutcome> SymbolSpinOutcomeProvider;
    Words StripSymbolNames; // the faces from top to bottom
    std::string ShapeName = "Shape";
    int32_t SpinDownRotations = 3;
    float SpinDownTime = 3; // seconds
    std::string SpinDownSoundName, SpinDownStartSoundName, LoopingSpinDownSoundName;

    Dictionary<const SceneObject*, Spin> _spinning; // the running spins, by strip
    bool _isLooping = false;                        // whether LoopingSpinDownSoundName is playing
};

} // namespace ZodaDerira2::Strategies
