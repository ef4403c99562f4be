#pragma once
// A place on a reel, which shows one symbol at a time.
//
//     "Symbol0_0": {"Type": "SlotSymbolStrategy", "Tags": {"SlotSymbolObject": "Cell0_0"},
//                   "Strategies": {"ConfigurationData": "Symbols"}}
//
//     symbol.DisplaySymbol(3, reel, row, true);          // by its index in the list of names,
//     symbol.DisplaySymbol("WILD", -1, -1, true);        // or by name; reel and row are -1 outside the window
//     symbol.ShowHighlight();
//
//     Symbol0_0:DisplaySymbol("WILD", -1, -1, true)      -- in scripts
//     Symbol0_0.SymbolDictionary["WILD"]:SetActive(false)
//
// SlotSymbolObject has a child for each symbol, with the symbol's name: the symbol's "look". Missing looks are copied
// from the configuration's template.
#include "engine/ui/Label.h"
#include "slots/symbols/SlotSymbolConfiguration.h"

namespace ZodaDerira2::Strategies {

class SlotSymbolStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SlotSymbolStrategy>& type);

    virtual void Init(AViewStrategy* parent); // once, before all else; the parent is the reel, if there is one
    AViewStrategy* GetParentStrategy() const { return _parent.Get(); }

    void DisplaySymbol(int32_t symbolIndex, int32_t reelIndex, int32_t rowIndex, bool showOverlays);
    void DisplaySymbol(const std::string& symbolName, int32_t reelIndex, int32_t rowIndex, bool showOverlays);
    // Returns the name of the symbol with this index, after the sub-strategies have changed it. Empty if there is none.
    std::string GetSymbolName(int32_t symbolIndex) const;
    int32_t IndexOf(std::string_view symbolName) const; // -1 if there is none
    virtual SceneObject* ShownObject() const;           // the look of the current symbol; null if it has none

    void Clear();
    void DisplaySubSymbols(); // shows the overlays
    void ShowHighlight();
    void HideHighlight();
    void CleanUp();
    virtual Routine Fade(Words words); // seconds, first and last alpha; a look that fades to 0 is hidden
    void OnSpinStart();
    void OnSpinStop();

    float RestHeight() const; // where its object was before any reel moved it
    Vec3 LocalPosition() const;
    void SetLocalPosition(Vec3 position);
    Vec3 WorldPosition() const { return SlotSymbolObject->WorldPosition(); }
    void SetWorldPosition(Vec3 position) { SlotSymbolObject->SetWorldPosition(position); }

    Handle<SlotSymbolConfiguration> ConfigurationData;
    std::vector<Handle<ASlotSymbolSubStrategy>> SubStrategies;
    Handle<SceneObject> SlotSymbolObject;
    Handle<SceneObject> OverlayObject; // the parent of the overlays; null: the symbol's object
    Words SymbolNames;                 // a reply's numbers are indexes into this list, which a reply may replace
    Words AdditionalSymbolNames;
    bool UseSymbolParentLayer = false;
    std::string State, State2; // while a feature has set State, the symbol ignores spins and highlights
    std::string CurrentSymbolName;
    int32_t ReelIndex = -1, RowIndex = -1;
    Dictionary<std::string, Handle<SceneObject>> SymbolDictionary;

protected:
    void TakeNames(AViewStrategy* parent);
    void TakeObject(); // takes SlotSymbolObject over from an earlier stage with the same art
    void InitSubStrategies();
    virtual void SetSymbolVisibility(const std::string& name, bool isVisible);

private:
    void ApplyTemplate();
    void AddLooks(const Words& names);
    void MoveTo(int32_t reelIndex, int32_t rowIndex); // hides the current symbol
    void Show(const std::string& name, bool showOverlays);
    bool IsIgnored(const ASlotSymbolSubStrategy& other) const {
        return ConfigurationData && ConfigurationData->IsIgnored(other);
    }
    void EachActive(const auto& call) const {
        for (const auto& other : std::vector(SubStrategies)) // a copy: scripts may change the list during the calls
            if (other && !IsIgnored(*other)) call(*other);
    }
    void Each(const auto& call) const {
        for (const auto& other : std::vector(SubStrategies))
            if (other) call(*other);
    }

    Handle<AViewStrategy> _parent;
};

// A component on the object of a symbol. Everything below that object finds the symbol through it.
//
//     const auto* place = Owner().GetAbove<SymbolOfArt>();
//     if (place && place->Symbol) … place->Symbol->ReelIndex
//
// It stays when a stage ends, and tells the next stage with the same art what has changed on the object.
class SymbolOfArt final : public Component {
public:
    static void Describe(DescriptionOf<SymbolOfArt>& type);
    Handle<SlotSymbolStrategy> Symbol;
    std::optional<float> RestHeight;        // where the object was before any reel moved it
    std::vector<Handle<SceneObject>> Looks; // added by the symbol; the next stage's symbol destroys them
    std::vector<Handle<SceneObject>> Faded; // the looks whose alpha the symbol has changed
};

// The base class of strategies that print a value on symbols.
class SlotSymbolValueStrategy : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SlotSymbolValueStrategy>& type);
    void Init(SlotSymbolStrategy& symbol) override;

protected:
    std::string SymbolValueModelStrategyName = "SymbolValueModelStrategy";
    Handle<Label> _textOverlay; // of the symbol that was initialized last; null if it has no text
};

} // namespace ZodaDerira2::Strategies
