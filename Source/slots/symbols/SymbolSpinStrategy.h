#pragma once
// Turns the small drums that some symbols have. A drum turns to the face that the reply names, such as "SEVEN3" for a
// seven that counts three times.
//
//     "Drums": {"Type": "SymbolSpinStrategy", "Strategies": {"SymbolSpinOutcomeProvider": "Multipliers"},
//               "MetaData": {"StripSymbolNames": ["SEVEN", "SEVEN2", "SEVEN3"], "LoopingSpinDownSoundName": "Drum"}}
//     "wait Drums WaitForSpinningSymbols"                // after the reels have stopped
//
// The symbol's look contains an object "Shape": a Mask of the size of a face. Its first child is a strip of all faces,
// from top to bottom, with the first one again at the end. At position 0, the strip shows the first face.
#include "slots/sound/SoundEventData.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class IGetSymbolSpinOutcome {
public:
    virtual ~IGetSymbolSpinOutcome() = default;
    // The face that the symbol finally shows there.
    virtual std::string GetSymbolSpinOutcome(const std::string& symbolName, int32_t reel, int32_t row) const = 0;
};

// The symbol's name with the multiplier that the reply has for its place.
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
        float end; // the position at which it lands
        RoutineId routine;
    };
    std::optional<float> PlaceOf(const std::string& face) const; // from 0 to 1 on the strip
    Routine SpinSymbolToOutcome(Handle<SceneObject> strip, float place);
    Routine WaitForSpinningSymbols();
    void PlaySound(SoundEventHandler handler, const std::string& name) const;

    Handle<IGetSymbolSpinOutcome> SymbolSpinOutcomeProvider;
    Words StripSymbolNames; // the faces
    std::string ShapeName = "Shape";
    int32_t SpinDownRotations = 3;
    float SpinDownTime = 3; // in seconds
    std::string SpinDownSoundName, SpinDownStartSoundName, LoopingSpinDownSoundName;

    Dictionary<const SceneObject*, Spin> _spinning; // by the strip
    bool _isLooping = false;                        // whether LoopingSpinDownSoundName plays
};

} // namespace ZodaDerira2::Strategies
